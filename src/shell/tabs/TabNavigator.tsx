export { BottomTabNavigator as TabNavigator } from './BottomTabNavigator';
