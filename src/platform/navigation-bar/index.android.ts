import { NavigationBar } from 'expo-navigation-bar';

/** Colours Back and Home, so that they stand out from what the app draws beneath them. */
export const setNavigationBarSigns = (color: 'light' | 'dark'): void =>
  NavigationBar.setStyle(color);
