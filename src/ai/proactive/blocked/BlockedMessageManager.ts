import { runInBackground } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import {
  BlockedMessageType,
  DELAY_AFTER_ROLE_UNBLOCKS_USER_MS,
  DELAY_AFTER_USER_UNBLOCKS_ROLE_MS,
  UNBLOCK_PROBABILITY,
  type SendReactionToBlockFunction,
} from './blockedFlow';
import { delay, rand } from './randomDelays';
import { RunningFlows } from './RunningFlows';
import { sendMessagesUntilRoleGivesUp } from './sendMessagesUntilRoleGivesUp';
import { clearAllFlows, clearFlow, loadFlow, saveFlow } from './storedFlowProgress';

type ChangeBlockFunction = (contactId: string) => unknown;

const isOfficialAssistant = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

/**
 * Lets roles write to the user because of a block. Call the method for the event:
 *
 * - The user has blocked a role: `startFlow`
 * - The user has blocked a role that had already blocked the user: `onUserBlockAI`
 * - The user has unblocked a role: `unblockReaction`
 *
 * A "flow" is the long series of messages that a blocked role writes. At its end, the role gives up
 * and blocks the user, too.
 */
export class BlockedMessageManager {
  private readonly flows = new RunningFlows();
  /** The ids of the roles that will soon write because the user has unblocked them. */
  private readonly rolesAboutToThankUser = new Set<string>();
  private sendMessage: SendReactionToBlockFunction = async () => undefined;
  private blockUser: ChangeBlockFunction = () => undefined;
  private unblockUser: ChangeBlockFunction = () => undefined;

  /**
   * Sets the functions that send a role's messages and change whether the role blocks the user. Call
   * this when the app starts, before the user can block a role. The functions must not reject.
   */
  setCallbacks(
    onSendMessage: SendReactionToBlockFunction,
    onBlockUser: ChangeBlockFunction,
    onUnblockUser: ChangeBlockFunction,
  ): void {
    this.sendMessage = onSendMessage;
    this.blockUser = onBlockUser;
    this.unblockUser = onUnblockUser;
  }

  /**
   * Starts a flow after the user has blocked a role. Resolves after the last message, which can take
   * hours. Rejects with an `AbortedError` if the flow is cancelled.
   */
  startFlow(contact: Contact): Promise<void> {
    return this.runFlow(contact);
  }

  /**
   * Lets a role react after the user has blocked it, although it had already blocked the user. With
   * the probability `UNBLOCK_PROBABILITY`, the role unblocks the user and starts a flow.
   */
  async onUserBlockAI(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact) || Math.random() >= UNBLOCK_PROBABILITY) return;
    this.unblockUser(contact.id);
    const context = { module: 'ai', operation: 'reactiveUnblockReaction' };
    runInBackground(this.reactiveUnblockReaction(contact), context);
  }

  /** Like `startFlow`, but the role first writes that it has unblocked the user. */
  reactiveUnblockReaction(contact: Contact): Promise<void> {
    // A flow from an earlier block may still be running.
    this.cancelFlow(contact.id);
    return this.runFlow(contact, async (signal) => {
      await delay(rand(DELAY_AFTER_ROLE_UNBLOCKS_USER_MS), signal);
      await this.sendMessage(contact, BlockedMessageType.REACTIVE_UNBLOCK);
    });
  }

  /**
   * Cancels the messages that a role writes while it is blocked. Then lets the role write one
   * message about being unblocked, unless the user blocks the role again first. The role writes
   * only one such message, even if the user blocks and unblocks it several times in a few seconds.
   */
  async unblockReaction(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    this.cancelFlow(contact.id);
    if (this.rolesAboutToThankUser.has(contact.id)) return;
    const session = getSessionSignal();
    this.rolesAboutToThankUser.add(contact.id);
    await delay(rand(DELAY_AFTER_USER_UNBLOCKS_ROLE_MS));
    this.rolesAboutToThankUser.delete(contact.id);
    const isBlockedAgain = this.isFlowActive(contact.id);
    if (session.aborted || isBlockedAgain) return;
    await this.sendMessage(contact, BlockedMessageType.UNBLOCKED);
  }

  private async runFlow(
    contact: Contact,
    sendOpeningMessage?: (signal: AbortSignal) => Promise<void>,
  ): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    await this.flows.run(contact.id, async (flow) => {
      const { signal } = flow.controller;
      await sendOpeningMessage?.(signal);
      // Read `this.sendMessage` for each message, because `setCallbacks` may replace it during the
      // flow.
      await sendMessagesUntilRoleGivesUp(contact, flow, (role, type) =>
        this.sendMessage(role, type),
      );
      if (!signal.aborted) this.blockUser(contact.id);
    });
  }

  cancelFlow(contactId: string): void {
    this.flows.cancel(contactId);
  }

  cancelAllFlows(): void {
    this.cancelFlowsExcept([]);
  }

  cancelFlowsExcept(contactIds: readonly string[]): void {
    const cancelledIds = this.flows.roleIds.filter((id) => !contactIds.includes(id));
    cancelledIds.forEach((id) => this.cancelFlow(id));
  }

  getAllActiveFlowIds(): string[] {
    return this.flows.roleIds;
  }

  isFlowActive(contactId: string): boolean {
    return this.flows.has(contactId);
  }

  // The app calls these helpers directly, but the manager's interface must also provide them.
  readonly rand = rand;
  readonly delay = delay;
  readonly saveFlow = saveFlow;
  readonly loadFlow = loadFlow;
  readonly clearFlow = clearFlow;
}

export const blockedMessageManager = new BlockedMessageManager();

/**
 * Cancels the messages that a role writes while it is blocked. Without `contactId`, cancels the
 * messages of all roles and deletes their stored progress. This is necessary after a sign-out,
 * because the next user's roles may have the same ids.
 */
export function cancelMessagesFromBlockedRoles(contactId?: string): void {
  if (contactId !== undefined) {
    blockedMessageManager.cancelFlow(contactId);
    return;
  }
  blockedMessageManager.cancelAllFlows();
  clearAllFlows();
}
