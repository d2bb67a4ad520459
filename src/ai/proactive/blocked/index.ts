export { BlockedMessageType, type BlockedRoleWithMessageCount } from './blockedFlow';
export {
  BlockedMessageManager,
  blockedMessageManager,
  cancelMessagesFromAllBlockedRoles,
  cancelMessagesFromBlockedRole,
} from './BlockedMessageManager';
export { getBlockedScenarioPrompt } from './blockedScenarioPrompt';
export { useBlockedMessage } from './useBlockedMessage';
