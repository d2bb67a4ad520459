import type { AiRequestMessage, CompletionJobType, ParsedAiResponse } from '@/ai';
import type { ApiEnvironment } from '@/core/api';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';

export interface PromptEvaluationRequest {
  messages: AiRequestMessage[];
  type?: CompletionJobType;
  routingKey: string;
  systemPrompt: string;
}

export interface PromptEvaluationRun {
  /** The number of this run of the case, starting at 1. */
  iteration: number;
  startedAt: string;
  durationMs: number;
  /** Whether the response has the required format, either from the start or after a repair. */
  formatValid: boolean;
  /** The request that was sent. Undefined if the app could not build it. */
  request?: PromptEvaluationRequest;
  rawResponse?: string;
  rawParsed?: ParsedAiResponse;
  rawValidationError?: string;
  repairUsed: boolean;
  repairedResponse?: string;
  parsed?: ParsedAiResponse;
  validationError?: string;
  /** The message of the error that ended this run, such as a failed request to the model. */
  error?: string;
}

export interface PromptEvaluationReport {
  version: 1;
  environment: ApiEnvironment;
  appVersion: string;
  startedAt: string;
  completedAt: string;
  summary: {
    caseCount: number;
    runCount: number;
    formatValidCount: number;
    /** The number of runs with an invalid response or a failed request. */
    formatInvalidCount: number;
  };
  cases: {
    caseId: string;
    caseName: string;
    caseSnapshot: PromptEvaluationCase;
    runs: PromptEvaluationRun[];
  }[];
}
