import { aiFixJson, BILL_TITLE_PROMPT_EVALUATION, getAiJson, parseAIResponse } from '@/ai';
import { rejectIfAborted } from '@/core/events';
import type { ChatConfig } from '@/model';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import { getErrorText } from '../getErrorText';
import type { PromptEvaluationRun } from '../report/PromptEvaluationReport';
import { buildEvaluationRequest } from './buildEvaluationRequest';

function parseResponse(response: string) {
  const parsed = parseAIResponse(response);
  return {
    parsed,
    validationError: parsed.messages.length > 0 ? undefined : '沒有有效的 message action',
  };
}

/**
 * Requests a response, and repairs it if necessary. Passes each result to `record` at once, so that
 * the report contains the earlier results if a later step rejects.
 */
async function requestAndRepairResponse(
  testCase: PromptEvaluationCase,
  config: Pick<ChatConfig, 'routingKey'>,
  signal: AbortSignal,
  record: (results: Partial<PromptEvaluationRun>) => void,
): Promise<void> {
  const { isAsyncTurn, repairInvalidResponse } = testCase.settings;
  const request = buildEvaluationRequest(testCase, config);
  record({ request });
  const { messages, type, routingKey } = request;
  const model = { routingKey };
  const options = { billTitle: BILL_TITLE_PROMPT_EVALUATION };
  // If the user has signed out, stop here. Otherwise, the next user would pay for the request that
  // repairs the response.
  const rawResponse = await rejectIfAborted(signal, getAiJson(messages, model, type, options));
  record({ rawResponse });
  const raw = parseResponse(rawResponse);
  record({ rawParsed: raw.parsed, rawValidationError: raw.validationError });

  let final = raw;
  if (raw.validationError !== undefined && repairInvalidResponse) {
    record({ repairUsed: true });
    const format = isAsyncTurn ? 'async-object' : 'action-array';
    const repairedResponse = await aiFixJson(rawResponse, model, format);
    record({ repairedResponse });
    final = parseResponse(repairedResponse);
  }
  record({
    parsed: final.parsed,
    validationError: final.validationError,
    formatValid: final.validationError === undefined,
  });
}

/** Runs a test case once. Never rejects: errors are part of the result. */
export async function runCase(
  testCase: PromptEvaluationCase,
  iteration: number,
  config: Pick<ChatConfig, 'routingKey'>,
  signal: AbortSignal,
): Promise<PromptEvaluationRun> {
  const startedAt = new Date();
  const run: PromptEvaluationRun = {
    iteration,
    startedAt: startedAt.toISOString(),
    durationMs: 0,
    formatValid: false,
    request: undefined,
    repairUsed: false,
  };
  try {
    await requestAndRepairResponse(testCase, config, signal, (results) => {
      Object.assign(run, results);
    });
  } catch (error) {
    run.error = getErrorText(error);
  }
  run.durationMs = Date.now() - startedAt.getTime();
  return run;
}
