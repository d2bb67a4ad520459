import { createNearbyComponent } from '@/shell';

export default createNearbyComponent('VerifyCode');
