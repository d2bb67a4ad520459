import type { AiJobType, AiMessage, ParsedAiResponse } from '@/ai';
import type { ApiEnvironment } from '@/core/api';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';

/** A request to the model. */
export interface PromptEvaluationRequest {
  messages: AiMessage[];
  type?: AiJobType;
  routingKey: string;
  systemPrompt: string;
}

/** The result of running a case once. */
export interface PromptEvaluationRun {
  /** The number of this run within the case, from 1. */
  iteration: number;
  startedAt: string;
  durationMs: number;
  /** Whether the response contains an action, if necessary after a repair. */
  formatValid: boolean;
  /** Undefined if building the request failed. */
  request?: PromptEvaluationRequest;
  rawResponse?: string;
  rawParsed?: ParsedAiResponse;
  rawValidationError?: string;
  repairUsed: boolean;
  repairedResponse?: string;
  parsed?: ParsedAiResponse;
  validationError?: string;
  /** Why there is no response. */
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
    /** The number of responses without an action, including failed requests. */
    formatInvalidCount: number;
  };
  cases: {
    caseId: string;
    caseName: string;
    caseSnapshot: PromptEvaluationCase;
    runs: PromptEvaluationRun[];
  }[];
}
