import type { AiJobType, AiMessage, ParsedAiResponse } from '@/ai';
import type { ApiEnvironment } from '@/core/api';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';

/** What a model was asked. */
export interface PromptEvaluationRequest {
  messages: AiMessage[];
  type?: AiJobType;
  routingKey: string;
  systemPrompt: string;
}

/** One run of a case: what was asked, what came back, and how it reads. */
export interface PromptEvaluationRun {
  /** Counts from 1 within the case. */
  iteration: number;
  startedAt: string;
  durationMs: number;
  /** The answer holds at least one action, as it came or after its repair. */
  formatValid: boolean;
  /** Absent when it could not be built. */
  request?: PromptEvaluationRequest;
  rawResponse?: string;
  rawParsed?: ParsedAiResponse;
  rawValidationError?: string;
  repairUsed: boolean;
  repairedResponse?: string;
  parsed?: ParsedAiResponse;
  validationError?: string;
  /** Why there is no answer. */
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
    /** Failed requests count too. */
    formatInvalidCount: number;
  };
  cases: {
    caseId: string;
    caseName: string;
    caseSnapshot: PromptEvaluationCase;
    runs: PromptEvaluationRun[];
  }[];
}
