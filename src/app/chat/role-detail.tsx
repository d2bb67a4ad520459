import { lazyScreen } from '@/shell';

export default lazyScreen('role-editor', 'OwnRoleDetail');
