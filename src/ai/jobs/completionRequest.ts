import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { tryParse } from '@/core/app';
import { DEFAULT_AUDIT_GROUP_ID } from '@/core/uploads';
import type { MessageSenderType } from '@/model';
import { toRequestBillTitle } from './billTitles';

export interface AiRequestMessage {
  role: MessageSenderType;
  content: string;
}

/**
 * The type of text that the AI writes, for example a summary. Ordinary replies have no type. Users do
 * not pay for types that end in `_free`.
 */
export type CompletionJobType =
  | 'transfer'
  | 'red_packet'
  | 'background'
  | 'summary'
  | 'json_fix_free'
  | 'character_card_free'
  | 'call_opening';

export interface CompletionRequestOptions {
  /**
   * The role's id on the server. Only sent together with `botSettingVersion`, because the server
   * refuses an id without the current version of the role's settings.
   */
  botTemplateId?: string;
  botSettingVersion?: string | number;
  /** The job's title on the user's bill. A translation key. */
  billTitle?: string;
  /** The id of the conversation on the server. */
  cid?: string;
  /** The idempotency key. The backend charges only once for all requests with the same key. */
  idempotencyKey?: string;
}

export interface CompletionRequest extends CompletionRequestOptions {
  messages: readonly AiRequestMessage[];
  type?: CompletionJobType;
  /** The model that the user has chosen, or "auto". */
  routingKey: string;
}

const FIELDS_HIDDEN_FROM_MODELS = ['url', 'duration', 'convertedAt', 'remoteUrl', 'messageId'];

/**
 * Removes fields that are useless for a model, such as local file paths, from the role's messages.
 */
export function normalizeAiMessages(messages: readonly AiRequestMessage[]): AiRequestMessage[] {
  return messages.map((message) => {
    const action = message.role === 'assistant' ? tryParse(message.content) : null;
    if (!action || typeof action !== 'object' || Array.isArray(action)) return message;
    const sentFields = Object.entries(action).filter(
      ([field]) => !FIELDS_HIDDEN_FROM_MODELS.includes(field),
    );
    return { role: message.role, content: JSON.stringify(Object.fromEntries(sentFields)) };
  });
}

function buildCompletionBody({
  messages,
  type,
  routingKey,
  botTemplateId,
  botSettingVersion,
  cid,
  billTitle,
  idempotencyKey,
}: CompletionRequest) {
  const hasVersionedBot = Boolean(botTemplateId && botSettingVersion);
  return {
    routingKey,
    botTemplateId: hasVersionedBot ? botTemplateId : undefined,
    botSettingVersion: hasVersionedBot ? botSettingVersion : undefined,
    cid: cid || undefined,
    contentReviewGroup: DEFAULT_AUDIT_GROUP_ID,
    messages: normalizeAiMessages(messages).map(({ role, content }) => ({ role, content })),
    type,
    billTitle: billTitle ? toRequestBillTitle(billTitle) : undefined,
    idempotencyKey: idempotencyKey || undefined,
  };
}

/** Asks one of the backend's language models to write a text. Resolves to the id of the job. */
export async function submitCompletionJob(request: CompletionRequest): Promise<string> {
  const body = buildCompletionBody(request);
  const { id } = await apiClient.post<{ id: string }>('/v1/ai/chat/completions/async', body, {
    ...WITHOUT_ERROR_TOASTS,
    needs: 'id',
    isRepeatable: Boolean(body.idempotencyKey),
  });
  return id;
}
