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
  type Range,
  type SendBlockedMessage,
} from './blockedFlow';

const STORAGE_KEY_PREFIX = 'blocked_flow:';

const isOfficial = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

/**
 * Decides when roles write after the user has blocked or unblocked them. The callbacks write the
 * messages and change the roles' records.
 */
export class BlockedMessageManager {
  private readonly flows = new Map<string, BlockedFlow>();
  private onSendMessage?: SendBlockedMessage;
  private onBlockUser?: (contactId: string) => unknown;
  private onUnblockUser?: (contactId: string) => unknown;

  /**
   * Has a blocked role write again and again. After its last attempt, the role blocks the user in
   * return. Continues a flow that was interrupted by a restart, and does nothing if the role's flow
   * is running already. Rejects with an `AbortedError` if the flow is cancelled during a delay.
   */
  async startFlow(contact: Contact): Promise<void> {
    const { id } = contact;
    if (isOfficial(contact) || this.flows.has(id)) return;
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
      // A cancelled flow is removed already, and a newer flow of the same role may be running.
      if (!signal.aborted) {
        this.flows.delete(id);
        this.clearFlow(id);
      }
    }
  }

  /** Ends a role's flow. A message that the role is writing is still delivered. */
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

  /** Has a role write to a user who has just unblocked it. */
  async unblockReaction(contact: Contact): Promise<void> {
    if (isOfficial(contact)) return;
    this.cancelFlow(contact.id);
    const session = getSessionSignal();
    await this.delay(this.rand(UNBLOCK_REACTION_DELAY));
    if (session.aborted) return;
    await this.onSendMessage?.(contact, BlockedMessageType.UNBLOCKED);
  }

  /** Call it when the user blocks a role that blocks the user. The role may then unblock the user. */
  async onUserBlockAI(contact: Contact): Promise<void> {
    if (isOfficial(contact) || Math.random() >= UNBLOCK_PROBABILITY) return;
    void this.onUnblockUser?.(contact.id);
    // A cancelled flow rejects, but that is no failure.
    this.reactiveUnblockReaction(contact).catch(() => undefined);
  }

  /** Has a role write that it has unblocked the user, and then start its flow as a blocked role. */
  async reactiveUnblockReaction(contact: Contact): Promise<void> {
    if (isOfficial(contact)) return;
    const session = getSessionSignal();
    await this.delay(this.rand(REACTIVE_UNBLOCK_DELAY));
    if (session.aborted) return;
    await this.onSendMessage?.(contact, BlockedMessageType.REACTIVE_UNBLOCK);
    await this.startFlow(contact);
  }

  /** Returns a random integer from `min` up to, but not including, `max`. */
  rand({ min, max }: Range): number {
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
    onSendMessage: SendBlockedMessage,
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

  /** Sends a message and counts it, even if it has failed. */
  private async sendNext(contact: BlockedContact, flow: BlockedFlow): Promise<void> {
    await this.onSendMessage?.(contact, BlockedMessageType.AWARE);
    flow.attempts += 1;
    // A cancelled flow must not be continued after a restart.
    if (flow.controller.signal.aborted) return;
    this.saveFlow(contact.id, flow.attempts, flow.startedAt, flow.maxAttempts);
  }
}

export const blockedMessageManager = new BlockedMessageManager();

/**
 * Ends the flow of one role, or the flows of all roles if there is no id. At the end of a session
 * this also deletes the stored flows, since the next user's roles may have the same ids.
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
