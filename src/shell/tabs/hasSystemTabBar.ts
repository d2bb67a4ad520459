import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';

/**
 * Whether the tabs are shown in the system's tab bar (`NativeTab`), and not in the app's own bar
 * (`BottomTabNavigator`). Newer iPhones have a transparent tab bar, which only the system can draw.
 */
export const hasSystemTabBar = (): boolean => isChatGlassEffectAvailable();
