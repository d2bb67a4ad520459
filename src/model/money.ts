import type { RedPacketMessageContent, TransferMessageContent } from './content';
import type { LocalMessage } from './message';

interface MoneyUpdateOptions {
  /**
   * Whether to change only the data on this device, because the server already knows about the
   * change.
   */
  skipServerSync?: boolean;
}

/**
 * A transfer of money that the chat must store. Either the user has sent money to a role, or the
 * user has accepted or returned a role's transfer.
 */
export interface TransferUpdate extends MoneyUpdateOptions {
  transferAction: TransferMessageContent;
  /**
   * The role's message about the transfer, updated with the user's response. Only set if the user
   * responds to a role's transfer.
   */
  updatedOriginalMessage?: LocalMessage;
}

/**
 * The result of an attempt to claim a red packet (a gift of money from a role). The chat uses this
 * data to update the message of the red packet.
 */
export interface RedPacketUpdate extends MoneyUpdateOptions {
  contactId: string;
  /** The message about the red packet, with its new content. */
  updatedOriginalMessage: LocalMessage;
  /** Set if the user has just claimed the red packet, so that the role can react. */
  redPacketAction?: RedPacketMessageContent;
}
