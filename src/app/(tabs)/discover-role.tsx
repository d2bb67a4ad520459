import { adaptPageToTabBar, createPreloadedComponent } from '@/shell';

export default adaptPageToTabBar(createPreloadedComponent('DiscoverRolesTab', 'discover-role'));
