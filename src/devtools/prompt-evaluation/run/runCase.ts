import { aiFixJson, BILL_TITLE_PROMPT_EVALUATION, getAiJson, parseAIResponse } from '@/ai';
import { rejectIfAborted } from '@/core/events';
import type { ChatConfig } from '@/model';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import { getErrorText } from '../getErrorText';
import type {
  PromptEvaluationRequest,
  PromptEvaluationRun,
} from '../report/PromptEvaluationReport';
import { buildEvaluationRequest } from './buildEvaluationRequest';

function parseResponse(response: string) {
  const parsed = parseAIResponse(response);
  return {
    parsed,
    validationError: parsed.messages.length > 0 ? undefined : '沒有有效的 message action',
  };
}

/** Runs a test case once. Never rejects: errors are part of the result. */
export async function runCase(
  testCase: PromptEvaluationCase,
  iteration: number,
  config: Pick<ChatConfig, 'routingKey'>,
  signal: AbortSignal,
): Promise<PromptEvaluationRun> {
  const { isAsyncTurn, repairInvalidResponse } = testCase.settings;
  const startedAt = new Date();
  let request: PromptEvaluationRequest | undefined;
  let repairUsed = false;

  const requestReply = async () => {
    request = buildEvaluationRequest(testCase, config);
    const { messages, type, routingKey } = request;
    const model = { routingKey };
    const options = { billTitle: BILL_TITLE_PROMPT_EVALUATION };
    // If the user has signed out, stop before the repair, because the next user's account would pay
    // for that request.
    const rawResponse = await rejectIfAborted(signal, getAiJson(messages, model, type, options));
    const raw = parseResponse(rawResponse);
    repairUsed = raw.validationError !== undefined && repairInvalidResponse;
    const format = isAsyncTurn ? 'async-object' : 'action-array';
    const repairedResponse = repairUsed ? await aiFixJson(rawResponse, model, format) : undefined;
    const final = repairedResponse === undefined ? raw : parseResponse(repairedResponse);
    return {
      formatValid: final.validationError === undefined,
      rawResponse,
      rawParsed: raw.parsed,
      rawValidationError: raw.validationError,
      repairedResponse,
      parsed: final.parsed,
      validationError: final.validationError,
    };
  };

  const outcome = await requestReply().catch((error: unknown) => ({
    formatValid: false,
    error: getErrorText(error),
  }));
  return {
    iteration,
    startedAt: startedAt.toISOString(),
    durationMs: Date.now() - startedAt.getTime(),
    request,
    repairUsed,
    ...outcome,
  };
}
