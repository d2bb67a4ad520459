import { Platform } from 'react-native';
import { androidWidget } from './androidWidget';
import { iosWidget } from './iosWidget';

export type { WidgetClient } from './types';

export const widgetClient = Platform.OS === 'ios' ? iosWidget : androidWidget;
