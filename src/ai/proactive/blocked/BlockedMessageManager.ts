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
 * Lets roles write to the user because of a block.
 *
 * A "flow" is the series of messages that a blocked role writes before it blocks the user, too.
 */
export class BlockedMessageManager {
  private readonly flows = new RunningFlows();
  /** The ids of the roles that will soon write because the user has unblocked them. */
  private readonly rolesAboutToThankUser = new Set<string>();
  private sendMessage: SendReactionToBlockFunction = async () => undefined;
  private blockUser: ChangeBlockFunction = () => undefined;
  private unblockUser: ChangeBlockFunction = () => undefined;

  /**
   * Sets the functions that run when a role reacts to being blocked or unblocked. Call this before
   * the user can block a role. The functions must not reject.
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
   * Lets a role react after the user has blocked or unblocked it. Resolves after the last message
   * of the reaction, and may reject with an `AbortedError` if the reaction is cancelled.
   */
  async onBlacklistChange(role: Contact): Promise<void> {
    const hasRoleBlockedUser = role.blocked;
    if (role.blockedByUser) {
      if (hasRoleBlockedUser) await this.onUserBlockAI(role);
      else await this.startFlow(role);
      return;
    }
    // A role that still blocks the user does not write about being unblocked.
    if (!hasRoleBlockedUser) await this.unblockReaction(role);
  }

  /** Lets a blocked role send messages for up to several hours, and then block the user, too. */
  startFlow(contact: Contact): Promise<void> {
    return this.runFlow(contact);
  }

  /**
   * Lets a role that has already blocked the user react when the user blocks the role. With the
   * probability `UNBLOCK_PROBABILITY`, the role unblocks the user and sends a series of messages.
   */
  async onUserBlockAI(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact) || Math.random() >= UNBLOCK_PROBABILITY) return;
    this.unblockUser(contact.id);
    const context = { module: 'ai', operation: 'reactiveUnblockReaction' };
    runInBackground(this.reactiveUnblockReaction(contact), context);
  }

  /** Like `startFlow`, but the role first writes that it has unblocked the user. */
  reactiveUnblockReaction(contact: Contact): Promise<void> {
    // The role may still be sending messages because the user has blocked it before. Cancel them,
    // because `runFlow` would otherwise do nothing.
    this.cancelFlow(contact.id);
    return this.runFlow(contact, async (signal) => {
      await delay(rand(DELAY_AFTER_ROLE_UNBLOCKS_USER_MS), signal);
      await this.sendMessage(contact, BlockedMessageType.REACTIVE_UNBLOCK);
    });
  }

  /**
   * Lets a role write about being unblocked, unless the user blocks the role again within a few
   * seconds. Several calls within these seconds lead to only one message.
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
    this.flows.end(contactId);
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

  // These members belong to the manager's public interface, so do not remove them. The app itself
  // imports the helpers directly.
  readonly rand = rand;
  readonly delay = delay;
  readonly saveFlow = saveFlow;
  readonly loadFlow = loadFlow;
  readonly clearFlow = clearFlow;
}

export const blockedMessageManager = new BlockedMessageManager();

export const cancelMessagesFromBlockedRole = (contactId: string): void =>
  blockedMessageManager.cancelFlow(contactId);

/**
 * Cancels the messages of all blocked roles. Also deletes the stored progress of these messages,
 * because the next user's roles may have the same ids.
 */
export function cancelMessagesFromAllBlockedRoles(): void {
  blockedMessageManager.cancelAllFlows();
  clearAllFlows();
}
