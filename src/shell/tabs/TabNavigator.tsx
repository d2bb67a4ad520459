export { DrawnTabs as TabNavigator } from './DrawnTabs';
