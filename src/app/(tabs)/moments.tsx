import { later } from '@/shell';

export default later('MomentsTab');
