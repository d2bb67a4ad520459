import type { Contact } from '@/model';
import { defaultMemoryEnhanceSetting, type MemoryEnhanceSetting } from '@/roles/contacts';

/** How much of a chat its role is told, and how the rest is summed up. */
export type EnhanceForm = MemoryEnhanceSetting['autoSummary'] &
  Pick<MemoryEnhanceSetting, 'memoryCount'>;

/** Only what the user has touched. The rest follows the role. */
export type EnhanceEdits = Partial<EnhanceForm>;

/** A role without a prompt of its own uses the app's. */
export const readForm = (
  { autoSummary, memoryCount }: Contact,
  defaultPrompt = '',
): EnhanceForm => ({
  ...defaultMemoryEnhanceSetting.autoSummary,
  ...autoSummary,
  prompt: autoSummary?.prompt || defaultPrompt,
  memoryCount: memoryCount ?? defaultMemoryEnhanceSetting.memoryCount,
});

export const hasEdits = (edits: EnhanceEdits, form: EnhanceForm): boolean =>
  (Object.keys(edits) as (keyof EnhanceForm)[]).some((field) => edits[field] !== form[field]);

/** The role's own fields for a form. */
export function toRoleFields({ memoryCount, ...autoSummary }: EnhanceForm) {
  return { memoryCount, autoSummary } satisfies Partial<Contact>;
}
