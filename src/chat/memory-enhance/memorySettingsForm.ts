import type { Contact } from '@/model';
import { defaultMemoryEnhanceSetting, type RoleMemorySettings } from '@/roles/contacts';

/**
 * The memory settings of a role: how many messages each prompt contains, and how older messages are
 * summarized.
 */
export type MemorySettingsFormValues = RoleMemorySettings['autoSummary'] &
  Pick<RoleMemorySettings, 'memoryCount'>;

/**
 * The settings that the user has changed. For all other settings, the form shows the role's current
 * values.
 */
export type MemorySettingsEdits = Partial<MemorySettingsFormValues>;

/**
 * Converts the role's settings to a form. If the role has no custom prompt, the form contains the
 * app's default prompt.
 */
export const toMemorySettingsFormValues = (
  { autoSummary, memoryCount }: Contact,
  defaultPrompt = '',
): MemorySettingsFormValues => ({
  ...defaultMemoryEnhanceSetting.autoSummary,
  ...autoSummary,
  prompt: autoSummary?.prompt || defaultPrompt,
  memoryCount: memoryCount ?? defaultMemoryEnhanceSetting.memoryCount,
});

export const omitUnchangedSettings = (
  edits: MemorySettingsEdits,
  stored: MemorySettingsFormValues,
): MemorySettingsEdits =>
  Object.fromEntries(
    Object.entries(edits).filter(
      ([field, value]) => value !== stored[field as keyof MemorySettingsFormValues],
    ),
  );

export function convertMemorySettingsToRoleFields({
  memoryCount,
  ...autoSummary
}: MemorySettingsFormValues) {
  return { memoryCount, autoSummary } satisfies Partial<Contact>;
}
