/// <reference types="expo/types/metro-require" />

/** Expo Router reads its routes from this export. */
export const ctx = require.context('./pages', false, /\.tsx$/);
