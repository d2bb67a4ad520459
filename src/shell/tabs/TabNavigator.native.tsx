import { BottomTabNavigator } from './BottomTabNavigator';
import { NativeTab } from './NativeTab';
import { hasSystemTabBar } from './hasSystemTabBar';

export const TabNavigator = () => (hasSystemTabBar() ? <NativeTab /> : <BottomTabNavigator />);
