import { laterTab, tabPage } from '@/shell';

export default tabPage(laterTab('MomentsTab', 'moments'));
