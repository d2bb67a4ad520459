import { createLazyScreen } from '@/shell';

export default createLazyScreen('role-editor', 'RoleBackground');
