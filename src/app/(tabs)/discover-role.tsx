import { lazyComponent, tabPage } from '@/shell';

export default tabPage(lazyComponent('DiscoverRolesTab', 'discover-role'));
