/// <reference types="expo/types/metro-require" />

/** What the router takes for the app's folder of routes. */
export const ctx = require.context('./pages', false, /\.tsx$/);
