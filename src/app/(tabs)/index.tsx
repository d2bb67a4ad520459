import { Messages, tabPage } from '@/shell';

export default tabPage(Messages);
