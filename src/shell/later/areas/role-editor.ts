export { RoleEditor } from '@/role-editor/editor/RoleEditor';
