export { useBindContactCid } from './roleSync';
export * from './botApi';
export * from './botErrors';
export { changeRoleOptimistically } from './changeRoleOptimistically';
export {
  toBirthdayDateInput,
  toClientHeight,
  toServerBirthday,
  toServerHeight,
} from './botFieldFormats';
export * from './botRecord';
export * from './botStateCache';
export * from './convertBotToContact';
export { convertContactToServer, type ContactChanges } from './convertContactToBot';
export * from './defaults';
export { addRoleWithGreeting } from './addRoleWithGreeting';
export { disableVoiceOnContactsUsingVoiceId } from './disableVoice';
export { toEditorMode, type RoleEditorMode } from './editorMode';
export { fetchCidByServerId } from './conversationIds';
export { pickDefinedFields } from './filterFields';
export { GUIDES, type RoleFieldWithWritingGuide } from './guides';
export { getLastMessagesByCid } from './lastMessagesApi';
export * from './mergeContacts';
export * from './ownership';
export { setRolePinnedIgnoringErrors, setRolePinnedOrRevert } from './pinRole';
export { resolveBackgrounds } from './resolveBackgrounds';
export * from './reviewStatus';
export * from './publicRole';
export { getAllRemoteContacts } from './fetchServerRoles';
export * from './serverContacts';
export * from './sourceBot';
export {
  fetchRoleToCopySettingsFrom,
  storeSettingsOfFetchedRole,
} from './storeSettingsOfFetchedRole';
export * from './textLimits';
export * from './useContact';
