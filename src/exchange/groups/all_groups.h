#pragma once

#include "group_description.h"

// Each group's file has one function.

GroupDescription lpGroup();   ///< clothes and linen
GroupDescription lp3vGroup(); ///< clothes whose marking began later
GroupDescription shoesGroup();
GroupDescription perfumeryGroup();
GroupDescription tiresGroup();
GroupDescription bioGroup();
GroupDescription bicycleGroup();
GroupDescription wheelchairsGroup();
GroupDescription antisepticGroup();
GroupDescription toysGroup();
GroupDescription autofluidsGroup();
GroupDescription chemistryGroup();

// These can't be chosen yet.
GroupDescription milkGroup();
GroupDescription waterGroup();
GroupDescription softdrinksGroup();
GroupDescription tobaccoGroup();
GroupDescription electronicsGroup();
GroupDescription otpGroup(); ///< tobacco to be heated
GroupDescription ncpGroup(); ///< goods with nicotine
