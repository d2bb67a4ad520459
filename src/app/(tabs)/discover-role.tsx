import { createPreloadedComponent, createTabPage } from '@/shell';

export default createTabPage(createPreloadedComponent('DiscoverRolesTab', 'discover-role'));
