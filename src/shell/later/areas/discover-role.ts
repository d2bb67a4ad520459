export { CreatorHomeScreen } from '@/discover-role/creator-home/CreatorHomeScreen';
export { CreatorHomeEditScreen } from '@/discover-role/creator-home/edit/CreatorHomeEditScreen';
export { CreatorRoleDetail } from '@/discover-role/detail/CreatorRoleDetail';
export { TemplateRoleDetail } from '@/discover-role/detail/TemplateRoleDetail';
