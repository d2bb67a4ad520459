export { RoleRecalledMessageModal } from './RoleRecalledMessageModal';
