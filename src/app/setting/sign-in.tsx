import { later } from '@/shell';

export default later('SignInScreen');
