export { BlockedMessageType, type BlockedRoleWithMessageCount } from './blockedFlow';
export {
  BlockedMessageManager,
  blockedMessageManager,
  cancelMessagesFromBlockedRoles,
} from './BlockedMessageManager';
export { getBlockedScenarioPrompt } from './blockedScenarioPrompt';
export { useBlockedMessage } from './useBlockedMessage';
