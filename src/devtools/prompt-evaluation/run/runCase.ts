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

function readAnswer(answer: string) {
  const parsed = parseAIResponse(answer);
  return { parsed, fault: parsed.messages.length > 0 ? undefined : '沒有有效的 message action' };
}

/** Runs a case once. What fails on the way is told in the record of the run. */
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

  const getOutcome = async () => {
    request = buildEvaluationRequest(testCase, config);
    const { messages, type, routingKey } = request;
    const model = { routingKey };
    const options = { billTitle: BILL_TITLE_PROMPT_EVALUATION };
    // After a sign-out, a repair would be paid for by the next account.
    const rawResponse = await rejectIfAborted(signal, getAiJson(messages, model, type, options));
    const raw = readAnswer(rawResponse);
    repairUsed = raw.fault !== undefined && repairInvalidResponse;
    const shape = isAsyncTurn ? 'async-object' : 'action-array';
    const repairedResponse = repairUsed ? await aiFixJson(rawResponse, model, shape) : undefined;
    const final = repairedResponse === undefined ? raw : readAnswer(repairedResponse);
    return {
      formatValid: final.fault === undefined,
      rawResponse,
      rawParsed: raw.parsed,
      rawValidationError: raw.fault,
      repairedResponse,
      parsed: final.parsed,
      validationError: final.fault,
    };
  };

  const outcome = await getOutcome().catch((error: unknown) => ({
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
