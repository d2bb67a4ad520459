import { runInBackground } from '@/core/diagnostics';
import { AbortedError, createChildController, getSessionSignal } from '@/core/events';
import { readStoredJson, SyncStorage } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import {
  BlockedMessageType,
  FIRST_MESSAGE_DELAY,
  MAX_ATTEMPTS,
  RANDOM_MESSAGE_DELAY,
  REACTIVE_UNBLOCK_DELAY,
  UNBLOCK_PROBABILITY,
  UNBLOCK_REACTION_DELAY,
  type BlockedContact,
  type BlockedFlow,
  type BlockedFlowRecord,
  type NumberRange,
  type SendBlockedMessageFunction,
} from './blockedFlow';

const STORAGE_KEY_PREFIX = 'blocked_flow:';

const isOfficialAssistant = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

/**
 * Schedules the messages that roles write after the user has blocked or unblocked them.
 *
 * Call one of these methods when the user changes the block:
 * - `startFlow`: the user has blocked the role. The role writes again and again, until the user
 *   unblocks it. After many messages, the role gives up and blocks the user.
 * - `unblockReaction`: the user has unblocked the role. The role writes a last message.
 * - `onUserBlockAI`: the user has blocked a role that had already blocked the user. The role may
 *   now unblock the user.
 */
export class BlockedMessageManager {
  /** The running flows (series of messages from blocked roles), by role id. */
  private readonly flows = new Map<string, BlockedFlow>();
  private onSendMessage?: SendBlockedMessageFunction;
  /** Called when a role blocks the user. */
  private onBlockUser?: (contactId: string) => unknown;
  /** Called when a role unblocks the user. */
  private onUnblockUser?: (contactId: string) => unknown;

  /**
   * Sets the functions that request a message and change a role's record. They must not reject.
   * Call this when the app starts, before the user can block a role. Missing functions are skipped.
   */
  setCallbacks(
    onSendMessage: SendBlockedMessageFunction,
    onBlockUser: (contactId: string) => unknown,
    onUnblockUser: (contactId: string) => unknown,
  ): void {
    this.onSendMessage = onSendMessage;
    this.onBlockUser = onBlockUser;
    this.onUnblockUser = onUnblockUser;
  }

  /**
   * Starts the flow (series of messages) of a role that the user has blocked. After the last
   * message, the role blocks the user. Continues a flow that was interrupted by a restart. Does
   * nothing if the role's flow is already running. Rejects with an `AbortedError` if the flow is
   * cancelled, or the user signs out, between two messages.
   */
  async startFlow(contact: Contact): Promise<void> {
    const { id } = contact;
    if (isOfficialAssistant(contact) || this.flows.has(id)) return;
    const record = this.loadFlow(id);
    const flow: BlockedFlow = {
      controller: createChildController(getSessionSignal()),
      attempts: record?.attempts ?? 0,
      startedAt: record?.startedAt ?? Date.now(),
      maxAttempts: record?.maxAttempts || this.rand(MAX_ATTEMPTS),
    };
    this.flows.set(id, flow);
    const { signal } = flow.controller;
    try {
      await this.delay(this.rand(FIRST_MESSAGE_DELAY), signal);
      await this.sendNext(contact, flow);
      while (flow.attempts < flow.maxAttempts && !signal.aborted) {
        await this.delay(this.rand(RANDOM_MESSAGE_DELAY), signal);
        const { attempts: blockAttempts, maxAttempts: blockMaxAttempts } = flow;
        await this.sendNext({ ...contact, blockAttempts, blockMaxAttempts }, flow);
      }
      if (!signal.aborted) void this.onBlockUser?.(id);
    } finally {
      // Only cancel this flow (series of messages). If it was cancelled earlier, a new flow of the
      // same role may be running by now.
      if (this.flows.get(id) === flow) this.cancelFlow(id);
    }
  }

  /**
   * Ends the flow (series of messages) of a blocked role and deletes its progress. If the role is
   * writing a message, that message is still delivered.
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
   * Cancels the flows (series of messages) of all roles except the given ones. Call this when the
   * user may have unblocked roles on another device.
   */
  cancelFlowsExcept(blockedIds: readonly string[]): void {
    const outdated = this.getAllActiveFlowIds().filter((id) => !blockedIds.includes(id));
    outdated.forEach((id) => this.cancelFlow(id));
  }

  getAllActiveFlowIds(): string[] {
    return [...this.flows.keys()];
  }

  isFlowActive(contactId: string): boolean {
    return this.flows.has(contactId);
  }

  /**
   * Lets a role react after the user has unblocked it: stops the role's series of messages, and
   * requests one last message.
   */
  async unblockReaction(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    this.cancelFlow(contact.id);
    const session = getSessionSignal();
    await this.delay(this.rand(UNBLOCK_REACTION_DELAY));
    if (session.aborted) return;
    await this.onSendMessage?.(contact, BlockedMessageType.UNBLOCKED);
  }

  /**
   * Call this when a role has blocked the user, and the user now blocks the role in return. The
   * role then unblocks the user with the probability `UNBLOCK_PROBABILITY`. Resolves without
   * waiting for the role's messages, and never rejects.
   */
  async onUserBlockAI(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact) || Math.random() >= UNBLOCK_PROBABILITY) return;
    void this.onUnblockUser?.(contact.id);
    const context = { module: 'ai', operation: 'reactiveUnblockReaction' };
    runInBackground(this.reactiveUnblockReaction(contact), context);
  }

  /**
   * Requests a message in which the role says that it has unblocked the user. Then starts the flow
   * (a series of messages from a blocked role), since the user still blocks the role.
   */
  async reactiveUnblockReaction(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    const session = getSessionSignal();
    await this.delay(this.rand(REACTIVE_UNBLOCK_DELAY));
    if (session.aborted) return;
    await this.onSendMessage?.(contact, BlockedMessageType.REACTIVE_UNBLOCK);
    await this.startFlow(contact);
  }

  /**
   * Stores the progress of a flow (a series of messages from a blocked role), so that it can
   * continue after a restart.
   */
  saveFlow(contactId: string, attempts: number, startedAt: number, maxAttempts: number): void {
    const record: BlockedFlowRecord = { attempts, startedAt, maxAttempts };
    SyncStorage.note(STORAGE_KEY_PREFIX + contactId, JSON.stringify(record));
  }

  loadFlow(contactId: string): BlockedFlowRecord | null {
    return readStoredJson<BlockedFlowRecord | null>(STORAGE_KEY_PREFIX + contactId, null);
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

  /** Requests the role's next message. Failed requests also count as attempts. */
  private async sendNext(contact: BlockedContact, flow: BlockedFlow): Promise<void> {
    await this.onSendMessage?.(contact, BlockedMessageType.AWARE);
    flow.attempts += 1;
    // Do not store a cancelled flow (series of messages), since it would continue after a restart.
    if (flow.controller.signal.aborted) return;
    this.saveFlow(contact.id, flow.attempts, flow.startedAt, flow.maxAttempts);
  }
}

export const blockedMessageManager = new BlockedMessageManager();

/**
 * Cancels the flow (series of messages) of one blocked role. Without an id, cancels and deletes the
 * flows of all roles, because the user has signed out, and the next user's roles may have the same
 * ids.
 */
export function cancelBlockedFlows(contactId?: string): void {
  if (contactId !== undefined) {
    blockedMessageManager.cancelFlow(contactId);
    return;
  }
  blockedMessageManager.cancelAllFlows();
  SyncStorage.getAllKeys()
    .filter((key) => key.startsWith(STORAGE_KEY_PREFIX))
    .forEach(SyncStorage.removeItem);
}
