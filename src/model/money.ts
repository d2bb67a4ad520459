import type { RedPacketAction, TransferAction } from './content';
import type { LocalMessage } from './message';

interface MoneyParams {
  /** Another device has done it all: only this one's copies change, and nothing is sent. */
  skipServerSync?: boolean;
}

/** A transfer of the user, or the user's answer to a role's, on its way to their chat. */
export interface TransferParams extends MoneyParams {
  transferAction: TransferAction;
  /** Of an answer: the role's message with its new content. */
  updatedOriginalMessage?: LocalMessage;
}

/** What became of a role's red packet, on its way to their chat. */
export interface RedPacketParams extends MoneyParams {
  contactId: string;
  /** The role's message with its new content. */
  updatedOriginalMessage: LocalMessage;
  /** The user has just claimed it, and the role is to know. */
  redPacketAction?: RedPacketAction;
}
