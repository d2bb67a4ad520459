import { laterTab, tabPage } from '@/shell';

export default tabPage(laterTab('DiscoverRolesTab', 'discover-role'));
