// The menu entries that give a fixture or a scene one of the eight marking colours.
#pragma once

class QActionGroup;

// In the order of the palette: an action's place in the group is the colour's number.
void addColorActions(QActionGroup& group);
