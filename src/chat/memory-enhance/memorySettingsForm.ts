import type { Contact } from '@/model';
import { defaultMemoryEnhanceSetting, type RoleMemorySettings } from '@/roles/contacts';

/**
 * The memory settings of a role: how many messages each prompt contains, and how older messages are
 * summarized.
 */
export type MemorySettingsForm = RoleMemorySettings['autoSummary'] &
  Pick<RoleMemorySettings, 'memoryCount'>;

/**
 * The settings that the user has changed. For all other settings, the form shows the role's current
 * values.
 */
export type MemorySettingsEdits = Partial<MemorySettingsForm>;

/**
 * Converts the role's settings to a form. If the role has no custom prompt, the form contains the
 * app's default prompt.
 */
export const toMemorySettingsForm = (
  { autoSummary, memoryCount }: Contact,
  defaultPrompt = '',
): MemorySettingsForm => ({
  ...defaultMemoryEnhanceSetting.autoSummary,
  ...autoSummary,
  prompt: autoSummary?.prompt || defaultPrompt,
  memoryCount: memoryCount ?? defaultMemoryEnhanceSetting.memoryCount,
});

/** Removes the edits that are equal to the stored settings. */
export const omitUnchangedSettings = (
  edits: MemorySettingsEdits,
  stored: MemorySettingsForm,
): MemorySettingsEdits =>
  Object.fromEntries(
    Object.entries(edits).filter(
      ([field, value]) => value !== stored[field as keyof MemorySettingsForm],
    ),
  );

export function convertMemorySettingsToRoleFields({
  memoryCount,
  ...autoSummary
}: MemorySettingsForm) {
  return { memoryCount, autoSummary } satisfies Partial<Contact>;
}
