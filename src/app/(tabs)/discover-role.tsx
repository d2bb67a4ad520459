import { later, tabPage } from '@/shell';

export default tabPage(later('DiscoverRolesTab', 'discover-role'));
