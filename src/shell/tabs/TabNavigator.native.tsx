import { CustomTabs } from './CustomTabs';
import { NativeTab } from './NativeTab';
import { hasSystemTabBar } from './hasSystemTabBar';

export const TabNavigator = () => (hasSystemTabBar() ? <NativeTab /> : <CustomTabs />);
