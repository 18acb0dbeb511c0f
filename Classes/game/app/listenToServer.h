#pragma once

// Makes the controls whose proxies hear the server, also what it sends unasked; at the launch. Props and
// daily missions need the tables: their controls come with the first screen that asks for them.
void listenToServer();
