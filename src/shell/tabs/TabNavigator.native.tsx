import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';
import { CustomTabs } from './CustomTabs';
import { NativeTab } from './NativeTab';

/** Newer iPhones have a transparent tab bar, which only the system can draw. */
export const TabNavigator = () => (isChatGlassEffectAvailable() ? <NativeTab /> : <CustomTabs />);
