/** Replaces Babel's slow `objectSpread2` helper, which `react-native-web` calls very often. */
module.exports = Object.assign;
