export { profileFromContact, type RoleProfileData } from './profile/roleProfile';
export { RoleProfilePreview } from './profile/RoleProfilePreview';
export * from './share';
