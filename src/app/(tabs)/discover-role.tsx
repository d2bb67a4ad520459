import { createNearbyComponent, createTabPage } from '@/shell';

export default createTabPage(createNearbyComponent('DiscoverRolesTab', 'discover-role'));
