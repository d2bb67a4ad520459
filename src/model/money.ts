import type { RedPacketAction, TransferAction } from './content';
import type { LocalMessage } from './message';

interface MoneyParams {
  /**
   * Whether to change only the data on this device, because the server already knows about the
   * change.
   */
  skipServerSync?: boolean;
}

/**
 * A transfer of money by the user, or the user's response to a role's transfer. Passed to the chat,
 * which stores it as a message.
 */
export interface TransferParams extends MoneyParams {
  transferAction: TransferAction;
  /**
   * The role's message about the transfer, updated with the user's response. Only set if the user
   * responds to a role's transfer.
   */
  updatedOriginalMessage?: LocalMessage;
}

/**
 * Describes that the user has opened or claimed a red packet, which is a gift of money from a role.
 * The chat uses this to update the message of the red packet.
 */
export interface RedPacketParams extends MoneyParams {
  contactId: string;
  /** The message about the red packet, with its new content. */
  updatedOriginalMessage: LocalMessage;
  /** Set if the user has just claimed the red packet, so that the role can react. */
  redPacketAction?: RedPacketAction;
}
