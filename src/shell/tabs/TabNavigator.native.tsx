import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';
import { DrawnTabs } from './DrawnTabs';
import { NativeTab } from './NativeTab';

/** Newer iPhones have a bar of glass, which only the system draws. */
export const TabNavigator = () => (isChatGlassEffectAvailable() ? <NativeTab /> : <DrawnTabs />);
