export { DiscoverRolesTab } from './list/DiscoverRolesTab';
