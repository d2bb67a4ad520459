import { adaptPageToIosTabBar, Messages } from '@/shell';

export default adaptPageToIosTabBar(Messages);
