import { later, tabPage } from '@/shell';

export default tabPage(later('ProfileScreen', 'account'));
