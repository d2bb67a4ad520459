import { createTabPage, Messages } from '@/shell';

export default createTabPage(Messages);
