import { lazyScreen } from '@/shell';

export default lazyScreen('discover-role', 'CreatorRoleDetail');
