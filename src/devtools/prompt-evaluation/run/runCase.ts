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
 * Requests a response, repairs it if necessary, and stores each result in `run` at once. So if a
 * later step rejects, `run` keeps the results of the earlier ones.
 */
async function requestAndRepairResponse(
  run: PromptEvaluationRun,
  testCase: PromptEvaluationCase,
  config: Pick<ChatConfig, 'routingKey'>,
  signal: AbortSignal,
): Promise<void> {
  const { isAsyncTurn, repairInvalidResponse } = testCase.settings;
  run.request = buildEvaluationRequest(testCase, config);
  const { messages, type, routingKey } = run.request;
  const model = { routingKey };
  const options = { billTitle: BILL_TITLE_PROMPT_EVALUATION };
  // If the user has signed out, stop before the repair, because the next user's account would pay
  // for that request.
  run.rawResponse = await rejectIfAborted(signal, getAiJson(messages, model, type, options));
  const raw = parseResponse(run.rawResponse);
  run.rawParsed = raw.parsed;
  run.rawValidationError = raw.validationError;

  let final = raw;
  if (raw.validationError !== undefined && repairInvalidResponse) {
    run.repairUsed = true;
    const format = isAsyncTurn ? 'async-object' : 'action-array';
    run.repairedResponse = await aiFixJson(run.rawResponse, model, format);
    final = parseResponse(run.repairedResponse);
  }
  run.parsed = final.parsed;
  run.validationError = final.validationError;
  run.formatValid = final.validationError === undefined;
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
    await requestAndRepairResponse(run, testCase, config, signal);
  } catch (error) {
    run.error = getErrorText(error);
  }
  run.durationMs = Date.now() - startedAt.getTime();
  return run;
}
