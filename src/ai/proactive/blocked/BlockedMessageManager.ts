import { runInBackground } from '@/core/diagnostics';
import { AbortedError, createChildAbortController, getSessionSignal } from '@/core/events';
import { readStoredJson, SyncStorage } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import {
  BlockedMessageType,
  DELAY_AFTER_ROLE_UNBLOCKS_MS,
  DELAY_AFTER_USER_UNBLOCKS_MS,
  FIRST_MESSAGE_DELAY,
  MAX_ATTEMPTS,
  RANDOM_MESSAGE_DELAY,
  UNBLOCK_PROBABILITY,
  type BlockedFlow,
  type BlockedRoleMessageProgress,
  type BlockedRoleWithMessageCount,
  type NumberRange,
  type SendReactionToBlockFunction,
} from './blockedFlow';

const STORAGE_KEY_PREFIX = 'blocked_flow:';

const isOfficialAssistant = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

/**
 * After the user has blocked a role, the role writes a series of messages, called a "flow", and
 * finally blocks the user. The number of messages is stored, so that the next flow continues the
 * count after a restart of the app.
 */
export class BlockedMessageManager {
  /** The series of messages that blocked roles are currently writing, by role id. */
  private readonly flows = new Map<string, BlockedFlow>();
  /** The ids of the roles that will soon write because the user has unblocked them. */
  private readonly rolesAboutToThankUser = new Set<string>();
  private onSendMessage?: SendReactionToBlockFunction;
  private onBlockUser?: (contactId: string) => unknown;
  private onUnblockUser?: (contactId: string) => unknown;

  /**
   * Sets the functions that send a role's messages and change who is blocked. Call this when the
   * app starts, before the user can block a role. The functions must not reject.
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
   * Sends the messages that a role writes after the user has blocked it. Resolves after the last
   * message. Can reject with an `AbortedError` if the messages are cancelled.
   */
  async startFlow(contact: Contact): Promise<void> {
    const { id } = contact;
    if (isOfficialAssistant(contact) || this.flows.has(id)) return;
    const flow = this.createFlow(id);
    this.flows.set(id, flow);
    try {
      await this.sendUntilLimit(contact, flow);
      if (!flow.controller.signal.aborted) void this.onBlockUser?.(id);
    } finally {
      // Cancel only this series of messages. The role may already have begun a new series, which
      // must continue.
      if (this.flows.get(id) === flow) this.cancelFlow(id);
    }
  }

  /**
   * Creates the state of a flow (a series of messages from a blocked role). If a restart of the app
   * has interrupted an earlier flow, continues its count of messages.
   */
  private createFlow(contactId: string): BlockedFlow {
    const record = this.loadFlow(contactId);
    return {
      controller: createChildAbortController(getSessionSignal()),
      attempts: record?.attempts ?? 0,
      startedAt: record?.startedAt ?? Date.now(),
      maxAttempts: record?.maxAttempts || this.rand(MAX_ATTEMPTS),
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

  /**
   * Requests the role's next message about being blocked, and stores how many messages were
   * requested so far.
   */
  private async sendNext(contact: BlockedRoleWithMessageCount, flow: BlockedFlow): Promise<void> {
    await this.onSendMessage?.(contact, BlockedMessageType.AWARE);
    flow.attempts += 1;
    // Do not store the number of messages of a cancelled series, because the next series must start
    // at 0.
    if (flow.controller.signal.aborted) return;
    this.saveFlow(contact.id, flow.attempts, flow.startedAt, flow.maxAttempts);
  }

  /**
   * Call this when the user has unblocked a role. The role stops its series of messages about the
   * block, and writes one last message. If the user quickly blocks and unblocks the role again, the
   * role still writes only one such message.
   */
  async unblockReaction(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    this.cancelFlow(contact.id);
    if (this.rolesAboutToThankUser.has(contact.id)) return;
    const session = getSessionSignal();
    this.rolesAboutToThankUser.add(contact.id);
    await this.delay(this.rand(DELAY_AFTER_USER_UNBLOCKS_MS));
    this.rolesAboutToThankUser.delete(contact.id);
    const isBlockedAgain = this.isFlowActive(contact.id);
    if (session.aborted || isBlockedAgain) return;
    await this.onSendMessage?.(contact, BlockedMessageType.UNBLOCKED);
  }

  /**
   * Called when the user blocks a role that has already blocked the user. With the probability
   * `UNBLOCK_PROBABILITY`, the role then unblocks the user and writes messages. Does not wait for
   * these messages.
   */
  async onUserBlockAI(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact) || Math.random() >= UNBLOCK_PROBABILITY) return;
    void this.onUnblockUser?.(contact.id);
    const context = { module: 'ai', operation: 'reactiveUnblockReaction' };
    runInBackground(this.reactiveUnblockReaction(contact), context);
  }

  /**
   * Call this when a role has unblocked the user, but the user still blocks the role. The role
   * first writes about the unblocking, and then tries to win the user back in further messages.
   */
  async reactiveUnblockReaction(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    const session = getSessionSignal();
    await this.delay(this.rand(DELAY_AFTER_ROLE_UNBLOCKS_MS));
    if (session.aborted) return;
    await this.onSendMessage?.(contact, BlockedMessageType.REACTIVE_UNBLOCK);
    await this.startFlow(contact);
  }

  /**
   * Stops the messages that a role writes because the user has blocked the role, and deletes their
   * stored number. If the role is not writing, keeps the number, because the next series of
   * messages continues the count after a restart of the app.
   */
  cancelFlow(contactId: string): void {
    const flow = this.flows.get(contactId);
    if (!flow) return;
    this.flows.delete(contactId);
    this.clearFlow(contactId);
    flow.controller.abort();
  }

  cancelAllFlows(): void {
    this.getAllActiveFlowIds().forEach((id) => this.cancelFlow(id));
  }

  /**
   * Cancels the flows of all roles except the given ones. Call this when the user may have
   * unblocked roles on another device.
   */
  cancelFlowsExcept(blockedIds: readonly string[]): void {
    const outdated = this.getAllActiveFlowIds().filter((id) => !blockedIds.includes(id));
    outdated.forEach((id) => this.cancelFlow(id));
  }

  /** Returns the ids of the blocked roles that are writing messages to the user (a "flow"). */
  getAllActiveFlowIds(): string[] {
    return [...this.flows.keys()];
  }

  isFlowActive(contactId: string): boolean {
    return this.flows.has(contactId);
  }

  /** Stores the progress of a role's flow, so that the flow can continue after a restart. */
  saveFlow(contactId: string, attempts: number, startedAt: number, maxAttempts: number): void {
    const record: BlockedRoleMessageProgress = { attempts, startedAt, maxAttempts };
    SyncStorage.note(STORAGE_KEY_PREFIX + contactId, JSON.stringify(record));
  }

  loadFlow(contactId: string): BlockedRoleMessageProgress | null {
    return readStoredJson<BlockedRoleMessageProgress | null>(STORAGE_KEY_PREFIX + contactId, null);
  }

  /**
   * After the user has blocked a role, the role still writes a series of messages to the user.
   * Deletes the stored number of these messages, so that the next series starts at 0.
   */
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
 * Stops the messages that one role, or without `contactId` every role, writes after being blocked
 * by the user. After a sign-out, call this function without `contactId`, because the next user's
 * roles may have the same ids.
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
