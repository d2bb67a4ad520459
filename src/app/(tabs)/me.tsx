import { adaptPageToIosTabBar, createPreloadedComponent, withPreloadedArea } from '@/shell';

export default adaptPageToIosTabBar(
  withPreloadedArea(createPreloadedComponent('ProfileScreen'), 'account'),
);
