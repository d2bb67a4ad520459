import { screen } from '@/shell';

export default screen('role-editor', 'RoleBackground');
