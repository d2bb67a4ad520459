import { adaptPageToIosTabBar, createPreloadedComponent } from '@/shell';

export default adaptPageToIosTabBar(createPreloadedComponent('DiscoverRolesTab', 'discover-role'));
