import { createNearbyComponent } from '@/shell';

export default createNearbyComponent('Chat', 'chat');
