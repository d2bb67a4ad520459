import { laterTab, tabPage } from '@/shell';

export default tabPage(laterTab('ProfileScreen', 'account'));
