import { lazyScreen } from '@/shell';

export default lazyScreen('group', 'SelectGroupMembersPage');
