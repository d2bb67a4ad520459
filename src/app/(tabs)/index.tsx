import { adaptPageToTabBar, Messages } from '@/shell';

export default adaptPageToTabBar(Messages);
