import { aiFixJson, BILL_TITLE_PROMPT_EVALUATION, getAiJson, parseAIResponse } from '@/ai';
import { rejectIfAborted, throwIfAborted } from '@/core/events';
import type { ChatConfig } from '@/model';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import { getErrorText } from '../getErrorText';
import type { PromptEvaluationRun } from '../report/PromptEvaluationReport';
import { buildEvaluationRequest } from './buildEvaluationRequest';

/** Parses a response. If the response contains no valid message, `validationError` is set. */
function parseResponse(response: string) {
  const parsed = parseAIResponse(response);
  return {
    parsed,
    validationError: parsed.messages.length > 0 ? undefined : '沒有有效的 message action',
  };
}

/**
 * Sends the request of a test case, and checks the response. If this fails, the result contains the
 * error. Only rejects if `signal` is aborted.
 */
export async function runEvaluationCaseOnce(
  testCase: PromptEvaluationCase,
  iteration: number,
  config: Pick<ChatConfig, 'routingKey'>,
  signal: AbortSignal,
): Promise<PromptEvaluationRun> {
  const { isAsyncTurn, repairInvalidResponse } = testCase.settings;
  const startedAt = new Date();
  const run: PromptEvaluationRun = {
    iteration,
    startedAt: startedAt.toISOString(),
    durationMs: 0,
    formatValid: false,
    request: undefined,
    repairUsed: false,
  };
  // Store each result in `run` at once, so that the report contains it even if a later step fails.
  try {
    const request = buildEvaluationRequest(testCase, config);
    run.request = request;
    const model = { routingKey: request.routingKey };
    const options = { billTitle: BILL_TITLE_PROMPT_EVALUATION };
    // Stop if the user signs out during this request. Otherwise, the next user would pay for all
    // further requests.
    run.rawResponse = await rejectIfAborted(
      signal,
      getAiJson(request.messages, model, request.type, options),
    );
    const raw = parseResponse(run.rawResponse);
    run.rawParsed = raw.parsed;
    run.rawValidationError = raw.validationError;

    let final = raw;
    if (raw.validationError !== undefined && repairInvalidResponse) {
      run.repairUsed = true;
      const format = isAsyncTurn ? 'async-object' : 'action-array';
      run.repairedResponse = await rejectIfAborted(
        signal,
        aiFixJson(run.rawResponse, model, format),
      );
      final = parseResponse(run.repairedResponse);
    }
    run.parsed = final.parsed;
    run.validationError = final.validationError;
    run.formatValid = final.validationError === undefined;
  } catch (error) {
    throwIfAborted(signal);
    run.error = getErrorText(error);
  }
  run.durationMs = Date.now() - startedAt.getTime();
  return run;
}
