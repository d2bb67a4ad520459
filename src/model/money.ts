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
 * A transfer of money by the user, or the user's response to a role's transfer. The chat stores it
 * as a message.
 */
export interface TransferParams extends MoneyParams {
  transferAction: TransferAction;
  /**
   * The role's message about the transfer, with its new content. Only set if the user responds to
   * such a message.
   */
  updatedOriginalMessage?: LocalMessage;
}

/**
 * A red packet (a gift of money) from a role that the user has opened or claimed. The chat then
 * updates the message of the red packet.
 */
export interface RedPacketParams extends MoneyParams {
  contactId: string;
  /** The message about the red packet, with its new content. */
  updatedOriginalMessage: LocalMessage;
  /** Set if the user has just claimed the red packet, so that the role can react. */
  redPacketAction?: RedPacketAction;
}
