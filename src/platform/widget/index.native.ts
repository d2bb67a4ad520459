import { Platform } from 'react-native';
import { androidWidget } from './androidWidget';
import { iosWidget } from './iosWidget';

export type { WidgetHost } from './types';

export const widgetHost = Platform.OS === 'ios' ? iosWidget : androidWidget;
