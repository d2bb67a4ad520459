import { NavigationBar } from 'expo-navigation-bar';

/** Sets the colour of the Back and Home buttons, which must contrast with the app behind them. */
export const setNavigationBarButtonColor = (color: 'light' | 'dark'): void =>
  NavigationBar.setStyle(color);
