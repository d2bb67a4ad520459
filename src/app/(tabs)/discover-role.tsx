import { adaptPageToIosTabBar, createPreloadedComponent, withPreloadedArea } from '@/shell';

export default adaptPageToIosTabBar(
  withPreloadedArea(createPreloadedComponent('DiscoverRolesTab'), 'discover-role'),
);
