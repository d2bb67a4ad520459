import type { Contact } from '@/model';
import { defaultMemoryEnhanceSetting, type MemoryEnhanceSetting } from '@/roles/contacts';

/** How many messages a role receives with each prompt, and how older ones are summarized. */
export type EnhanceForm = MemoryEnhanceSetting['autoSummary'] &
  Pick<MemoryEnhanceSetting, 'memoryCount'>;

/**
 * The fields that the user has changed. For all others, the form shows the role's current settings.
 */
export type EnhanceEdits = Partial<EnhanceForm>;

/**
 * Returns the role's settings as a form. If the role has no prompt of its own, uses the app's
 * prompt.
 */
export const toEnhanceForm = (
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

/** Converts the form to the fields of a role. */
export function toRoleFields({ memoryCount, ...autoSummary }: EnhanceForm) {
  return { memoryCount, autoSummary } satisfies Partial<Contact>;
}
