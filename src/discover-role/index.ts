export { findLinkedContact } from './add/findLinkedContact';
export { useCreateContact } from './add/useCreateContact';
export { DiscoverRolesTab } from './list/DiscoverRolesTab';
