import { later, tabPage } from '@/shell';

export default tabPage(later('MomentsTab', 'moments'));
