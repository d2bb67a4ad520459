import { AbortedError, getSessionSignal } from '@/core/events';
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
 * Schedules the messages that roles write after the user has blocked or unblocked them. The
 * callbacks, which must not reject, request the messages and change the roles' records.
 */
export class BlockedMessageManager {
  private readonly flows = new Map<string, BlockedFlow>();
  private onSendMessage?: SendBlockedMessageFunction;
  private onBlockUser?: (contactId: string) => unknown;
  private onUnblockUser?: (contactId: string) => unknown;

  /**
   * Starts a flow, in which a role that the user has blocked writes to the user repeatedly. After
   * the last message, the role blocks the user, too. Continues a flow that was interrupted by a
   * restart. Does nothing if the role's flow is already running. Rejects with an `AbortedError` if
   * the flow is cancelled between two messages.
   */
  async startFlow(contact: Contact): Promise<void> {
    const { id } = contact;
    if (isOfficialAssistant(contact) || this.flows.has(id)) return;
    const record = this.loadFlow(id);
    const flow: BlockedFlow = {
      controller: new AbortController(),
      attempts: record?.attempts ?? 0,
      startedAt: record?.startedAt ?? Date.now(),
      maxAttempts: record?.maxAttempts || this.rand(MAX_ATTEMPTS),
    };
    this.flows.set(id, flow);
    const { signal } = flow.controller;
    const session = getSessionSignal();
    try {
      await this.delay(this.rand(FIRST_MESSAGE_DELAY), signal);
      await this.sendNext(contact, flow);
      while (flow.attempts < flow.maxAttempts) {
        if (signal.aborted || session.aborted) return;
        await this.delay(this.rand(RANDOM_MESSAGE_DELAY), signal);
        const { attempts: blockAttempts, maxAttempts: blockMaxAttempts } = flow;
        await this.sendNext({ ...contact, blockAttempts, blockMaxAttempts }, flow);
      }
      if (signal.aborted || session.aborted) return;
      void this.onBlockUser?.(id);
    } finally {
      // Clean up only if the flow was not cancelled. `cancelFlow` has already removed a cancelled
      // flow, and a new flow of the same role may have started since then.
      if (!signal.aborted) {
        this.flows.delete(id);
        this.clearFlow(id);
      }
    }
  }

  /** Ends a role's flow. If the role is writing a message, that message is still delivered. */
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

  /** Requests a message from a role that the user has just unblocked. */
  async unblockReaction(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    this.cancelFlow(contact.id);
    const session = getSessionSignal();
    await this.delay(this.rand(UNBLOCK_REACTION_DELAY));
    if (session.aborted) return;
    await this.onSendMessage?.(contact, BlockedMessageType.UNBLOCKED);
  }

  /**
   * Call this when the user blocks a role that has already blocked the user. The role may then
   * unblock the user.
   */
  async onUserBlockAI(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact) || Math.random() >= UNBLOCK_PROBABILITY) return;
    void this.onUnblockUser?.(contact.id);
    // The promise rejects when the flow is cancelled. This is not a failure, so ignore it.
    this.reactiveUnblockReaction(contact).catch(() => undefined);
  }

  /**
   * Requests a message in which the role says that it has unblocked the user. Then starts the
   * role's flow, since the user still blocks the role.
   */
  async reactiveUnblockReaction(contact: Contact): Promise<void> {
    if (isOfficialAssistant(contact)) return;
    const session = getSessionSignal();
    await this.delay(this.rand(REACTIVE_UNBLOCK_DELAY));
    if (session.aborted) return;
    await this.onSendMessage?.(contact, BlockedMessageType.REACTIVE_UNBLOCK);
    await this.startFlow(contact);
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

  setCallbacks(
    onSendMessage: SendBlockedMessageFunction,
    onBlockUser: (contactId: string) => unknown,
    onUnblockUser: (contactId: string) => unknown,
  ): void {
    this.onSendMessage = onSendMessage;
    this.onBlockUser = onBlockUser;
    this.onUnblockUser = onUnblockUser;
  }

  saveFlow(contactId: string, attempts: number, startedAt: number, maxAttempts: number): void {
    const record: BlockedFlowRecord = { attempts, startedAt, maxAttempts };
    SyncStorage.note(this.getStorageKey(contactId), JSON.stringify(record));
  }

  loadFlow(contactId: string): BlockedFlowRecord | null {
    return readStoredJson<BlockedFlowRecord | null>(this.getStorageKey(contactId), null);
  }

  clearFlow(contactId: string): void {
    SyncStorage.removeItem(this.getStorageKey(contactId));
  }

  getAllActiveFlowIds(): string[] {
    return [...this.flows.keys()];
  }

  isFlowActive(contactId: string): boolean {
    return this.flows.has(contactId);
  }

  private getStorageKey(contactId: string): string {
    return STORAGE_KEY_PREFIX + contactId;
  }

  /** Requests the role's next message. Failed requests also count as attempts. */
  private async sendNext(contact: BlockedContact, flow: BlockedFlow): Promise<void> {
    await this.onSendMessage?.(contact, BlockedMessageType.AWARE);
    flow.attempts += 1;
    // Do not store a cancelled flow, since it would continue after a restart.
    if (flow.controller.signal.aborted) return;
    this.saveFlow(contact.id, flow.attempts, flow.startedAt, flow.maxAttempts);
  }
}

export const blockedMessageManager = new BlockedMessageManager();

/**
 * Cancels the flow of one role, or all flows if there is no id. Without an id, also deletes the
 * stored flows: the session has ended, and the next user's roles may have the same ids.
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
