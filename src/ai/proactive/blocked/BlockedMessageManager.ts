import { runInBackground } from '@/core/diagnostics';
import { AbortedError, createChildAbortController, getSessionSignal } from '@/core/events';
import { readStoredJson, SyncStorage } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import {
  BlockedMessageType,
  DELAY_AFTER_ROLE_UNBLOCKS_USER_MS,
  DELAY_AFTER_USER_UNBLOCKS_ROLE_MS,
  FIRST_MESSAGE_DELAY,
  MAX_ATTEMPTS,
  RANDOM_MESSAGE_DELAY,
  UNBLOCK_PROBABILITY,
  type BlockedFlow,
  type BlockedRoleFollowUpProgress,
  type BlockedRoleWithMessageCount,
  type NumberRange,
  type SendReactionToBlockFunction,
} from './blockedFlow';

const STORAGE_KEY_PREFIX = 'blocked_flow:';

const isOfficialAssistant = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

/**
 * Decides when a role writes to the user because of a block. Call these methods:
 *
 * - `startFlow` when the user has blocked a role. The role writes a long series of messages, called
 *   a "flow", and finally blocks the user, too.
 * - `onUserBlockAI` when the user has blocked a role that had already blocked the user. The role may
 *   then unblock the user, write a message about it, and start a flow.
 * - `unblockReaction` when the user has unblocked a role. The role stops its flow, and writes one
 *   last message.
 */
export class BlockedMessageManager {
  /** The flows that are in progress, by role id. */
  private readonly flows = new Map<string, BlockedFlow>();
  /** The ids of the roles that will soon write because the user has unblocked them. */
  private readonly rolesAboutToThankUser = new Set<string>();
  private onSendMessage?: SendReactionToBlockFunction;
  private onBlockUser?: (contactId: string) => unknown;
  private onUnblockUser?: (contactId: string) => unknown;

  /**
   * Sets the functions that send a role's messages and change whether the role blocks the user. Call
   * this when the app starts, before the user can block a role. The functions must not reject.
   */
  setCallbacks(
    onSendMessage: SendReactionToBlockFunction,
    onBlockUser: (contactId: string) => unknown,
    onUnblockUser: (contactId: string) => unknown,
  ): void {
    this.onSendMessage = onSendMessage;
    this.onBlockUser = onBlockUser;
    this.onUnblockUser = onUnblockUser;
  }

  /**
   * Sends the series of messages (the "flow") that a role writes after the user has blocked it.
   * Then the role blocks the user, too. Resolves after the last message, which can take hours. Can
   * reject with an `AbortedError` if the flow is cancelled.
   */
  startFlow(contact: Contact): Promise<void> {
    return this.runFlow(contact, (flow) => this.sendUntilLimit(contact, flow));
  }

  /**
   * Call this when the user blocks a role that has already blocked the user. With the probability
   * `UNBLOCK_PROBABILITY`, the role unblocks the user and writes messages. Does not wait for these
   * messages.
   */
  async onUserBlockAI(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact) || Math.random() >= UNBLOCK_PROBABILITY) return;
    void this.onUnblockUser?.(contact.id);
    const context = { module: 'ai', operation: 'reactiveUnblockReaction' };
    runInBackground(this.reactiveUnblockReaction(contact), context);
  }

  /**
   * Lets the role react after it has unblocked the user, while the user still blocks the role. The
   * role first writes about the unblocking, and then the same series of messages as any blocked
   * role (`startFlow`). Can reject with an `AbortedError` if the flow is cancelled.
   */
  reactiveUnblockReaction(contact: Contact): Promise<void> {
    // If the role is still writing messages because the user blocked it earlier, cancel them.
    this.cancelFlow(contact.id);
    return this.runFlow(contact, async (flow) => {
      await this.delay(this.rand(DELAY_AFTER_ROLE_UNBLOCKS_USER_MS), flow.controller.signal);
      await this.onSendMessage?.(contact, BlockedMessageType.REACTIVE_UNBLOCK);
      await this.sendUntilLimit(contact, flow);
    });
  }

  /**
   * Lets a role react when the user unblocks it. If the user quickly blocks and unblocks the role
   * again, the role still writes only one message.
   */
  async unblockReaction(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    this.cancelFlow(contact.id);
    if (this.rolesAboutToThankUser.has(contact.id)) return;
    const session = getSessionSignal();
    this.rolesAboutToThankUser.add(contact.id);
    await this.delay(this.rand(DELAY_AFTER_USER_UNBLOCKS_ROLE_MS));
    this.rolesAboutToThankUser.delete(contact.id);
    const isBlockedAgain = this.isFlowActive(contact.id);
    if (session.aborted || isBlockedAgain) return;
    await this.onSendMessage?.(contact, BlockedMessageType.UNBLOCKED);
  }

  /**
   * Cancels the series of messages (the "flow") of a blocked role, and deletes its stored progress.
   * If no flow is running, keeps the progress of a flow that was interrupted by an app restart,
   * because the next flow continues from there.
   */
  cancelFlow(contactId: string): void {
    const flow = this.flows.get(contactId);
    if (!flow) return;
    this.flows.delete(contactId);
    this.clearFlow(contactId);
    flow.controller.abort();
  }

  cancelAllFlows(): void {
    this.cancelFlowsExcept([]);
  }

  cancelFlowsExcept(contactIds: readonly string[]): void {
    const cancelledIds = this.getAllActiveFlowIds().filter((id) => !contactIds.includes(id));
    cancelledIds.forEach((id) => this.cancelFlow(id));
  }

  getAllActiveFlowIds(): string[] {
    return [...this.flows.keys()];
  }

  isFlowActive(contactId: string): boolean {
    return this.flows.has(contactId);
  }

  /**
   * Runs a "flow": a blocked role writes a series of messages (`sendMessages`), then gives up and
   * blocks the user, too. Does nothing if the role already has a flow.
   */
  private async runFlow(
    contact: Contact,
    sendMessages: (flow: BlockedFlow) => Promise<void>,
  ): Promise<void> {
    const { id } = contact;
    if (isOfficialAssistant(contact) || this.isFlowActive(id)) return;
    const flow = this.createFlow(id);
    this.flows.set(id, flow);
    try {
      await sendMessages(flow);
      if (!flow.controller.signal.aborted) void this.onBlockUser?.(id);
    } finally {
      // If this flow was cancelled, the role may already have a new flow, which must continue.
      if (this.flows.get(id) === flow) this.cancelFlow(id);
    }
  }

  /**
   * Creates the state of a flow, the series of messages that a blocked role writes. If an app
   * restart has interrupted an earlier flow, continues its message count.
   */
  private createFlow(contactId: string): BlockedFlow {
    const progress = this.loadFlow(contactId);
    return {
      controller: createChildAbortController(getSessionSignal()),
      attempts: progress?.attempts ?? 0,
      startedAt: progress?.startedAt ?? Date.now(),
      maxAttempts: progress?.maxAttempts || this.rand(MAX_ATTEMPTS),
    };
  }

  /**
   * Requests messages from the blocked role, one after another, until the role gives up or the flow
   * is cancelled.
   */
  private async sendUntilLimit(contact: Contact, flow: BlockedFlow): Promise<void> {
    const { signal } = flow.controller;
    await this.delay(this.rand(FIRST_MESSAGE_DELAY), signal);
    await this.sendNext(contact, flow);
    while (flow.attempts < flow.maxAttempts && !signal.aborted) {
      await this.delay(this.rand(RANDOM_MESSAGE_DELAY), signal);
      const { attempts: blockAttempts, maxAttempts: blockMaxAttempts } = flow;
      await this.sendNext({ ...contact, blockAttempts, blockMaxAttempts }, flow);
    }
  }

  /** Requests the role's next message about being blocked, and stores the progress of the flow. */
  private async sendNext(contact: BlockedRoleWithMessageCount, flow: BlockedFlow): Promise<void> {
    await this.onSendMessage?.(contact, BlockedMessageType.AWARE);
    flow.attempts += 1;
    // Do not store the progress of a cancelled flow: the next flow must start with 0 attempts.
    if (flow.controller.signal.aborted) return;
    this.saveFlow(contact.id, flow.attempts, flow.startedAt, flow.maxAttempts);
  }

  /**
   * Stores the progress of a flow, the series of messages that a blocked role writes, so that the
   * flow can continue after an app restart.
   */
  saveFlow(contactId: string, attempts: number, startedAt: number, maxAttempts: number): void {
    const progress: BlockedRoleFollowUpProgress = { attempts, startedAt, maxAttempts };
    SyncStorage.note(STORAGE_KEY_PREFIX + contactId, JSON.stringify(progress));
  }

  loadFlow(contactId: string): BlockedRoleFollowUpProgress | null {
    return readStoredJson<BlockedRoleFollowUpProgress | null>(STORAGE_KEY_PREFIX + contactId, null);
  }

  clearFlow(contactId: string): void {
    SyncStorage.removeItem(STORAGE_KEY_PREFIX + contactId);
  }

  /** Returns a random integer from `min` up to, but not including, `max`. */
  rand({ min, max }: NumberRange): number {
    return min + Math.floor(Math.random() * (max - min));
  }

  /** Resolves after the given time. Rejects as soon as the signal is aborted. */
  delay(ms: number, signal?: AbortSignal): Promise<void> {
    return new Promise((resolve, reject) => {
      const abort = () => {
        clearTimeout(timer);
        reject(new AbortedError('Aborted'));
      };
      const timer = setTimeout(() => {
        signal?.removeEventListener('abort', abort);
        resolve();
      }, ms);
      if (signal?.aborted) abort();
      else signal?.addEventListener('abort', abort, { once: true });
    });
  }
}

export const blockedMessageManager = new BlockedMessageManager();

/**
 * Cancels the remaining messages of a blocked role. Without `contactId`, cancels those of all
 * blocked roles, and deletes all stored progress. Call it without `contactId` after a sign-out,
 * because the next user's roles may have the same ids.
 */
export function cancelMessagesFromBlockedRoles(contactId?: string): void {
  if (contactId !== undefined) {
    blockedMessageManager.cancelFlow(contactId);
    return;
  }
  blockedMessageManager.cancelAllFlows();
  SyncStorage.getAllKeys()
    .filter((key) => key.startsWith(STORAGE_KEY_PREFIX))
    .forEach(SyncStorage.removeItem);
}
