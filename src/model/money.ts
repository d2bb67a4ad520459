import type { RedPacketAction, TransferAction } from './content';
import type { LocalMessage } from './message';

interface MoneyParams {
  /**
   * Whether to change only the copies on this device, because another device has already updated
   * the server.
   */
  skipServerSync?: boolean;
}

/**
 * A transfer by the user, or the user's response to a role's transfer, for the chat with the role.
 */
export interface TransferParams extends MoneyParams {
  transferAction: TransferAction;
  /** For a response: the role's message with its new content. */
  updatedOriginalMessage?: LocalMessage;
}

/** A change of a red packet from a role, for the chat with the role. */
export interface RedPacketParams extends MoneyParams {
  contactId: string;
  /** The role's message with its new content. */
  updatedOriginalMessage: LocalMessage;
  /** Set if the user has just claimed the red packet, so that the role can react. */
  redPacketAction?: RedPacketAction;
}
