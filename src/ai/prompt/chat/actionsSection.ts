import { MESSAGE_TYPES, REFLECTION_TYPES, THOUGHT_TYPES } from './actionDocs';
import { RECALL_OPTIONAL, RECALL_URGED } from './recallRules';
import type { TurnPlan } from './turnPlan';

const joinDocs = (docs: readonly string[]) => docs.join('\n\n');

/** Explains every action that the answer may hold. */
export function buildActionsSection(plan: TurnPlan): string {
  const parts = [
    plan.isObjectAnswer ? '### [messages]' : '### 可用类型',
    joinDocs(plan.offeredTypes.map((type) => MESSAGE_TYPES[type])),
  ];
  if (plan.isAsyncTurn) parts.push('### [thoughts]', joinDocs(Object.values(THOUGHT_TYPES)));
  if (plan.hasEvents) parts.push('### [reflection]', joinDocs(Object.values(REFLECTION_TYPES)));
  if (plan.recall !== 'none') {
    // Told once more, next to its rules: among the other actions models pass over it.
    const rules = plan.recall === 'urged' ? RECALL_URGED : RECALL_OPTIONAL;
    parts.push(MESSAGE_TYPES.recalled_message, rules);
  }
  return parts.join('\n');
}
