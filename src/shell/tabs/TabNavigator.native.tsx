import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';
import { DrawnTabs } from './DrawnTabs';
import { NativeTab } from './NativeTab';

/** Newer iPhones have a transparent tab bar, which only the system can draw. */
export const TabNavigator = () => (isChatGlassEffectAvailable() ? <NativeTab /> : <DrawnTabs />);
