/*
 * Chooses the widget once, when the module loads; every platform except iOS gets the Android one.
 */
import { Platform } from 'react-native';
import { androidHomeScreenWidget } from './androidHomeScreenWidget';
import { iosHomeScreenWidget } from './iosHomeScreenWidget';

export type { HomeScreenWidget } from './types';

export const homeScreenWidget =
  Platform.OS === 'ios' ? iosHomeScreenWidget : androidHomeScreenWidget;
