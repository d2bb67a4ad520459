import { createTabPage, lazyComponent } from '@/shell';

export default createTabPage(lazyComponent('DiscoverRolesTab', 'discover-role'));
