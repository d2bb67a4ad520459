import { createNearbyComponent, createTabPage } from '@/shell';

export default createTabPage(createNearbyComponent('ProfileScreen', 'account'));
