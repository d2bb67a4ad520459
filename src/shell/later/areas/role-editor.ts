export { RoleEditor } from '@/role-editor/editor/RoleEditor';
export { OwnRoleDetail } from '@/role-editor/profile/detail/OwnRoleDetail';
export { PhotoPickerScreen } from '@/role-editor/backgrounds/photo-picker/PhotoPickerScreen';
export { RoleBackground } from '@/role-editor/backgrounds/RoleBackground';
