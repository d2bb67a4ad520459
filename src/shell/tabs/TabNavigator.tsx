export { CustomTabs as TabNavigator } from './CustomTabs';
