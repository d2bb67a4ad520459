import type { Contact } from '@/model';
import { createId } from '@/platform/ids';
import {
  BOT_PERSONA_KEYS,
  pickDefinedFields,
  resolveBackgrounds,
  toEditorMode,
} from '@/roles/contacts';
import { defaultCreatorNameForMode, type RoleEditorSettings } from '../rules';
import type { RoleAuthor } from './useRoleAuthor';

const addCreatorName = (settings: RoleEditorSettings, creatorName: string): RoleEditorSettings =>
  creatorName ? { ...settings, creatorName } : settings;

/** Creates the settings of a new role, with an id of their own. */
export function createNewRoleSettings(author: RoleAuthor): RoleEditorSettings {
  const creationMode = author.hasCreatorAccount ? 'professional' : 'basic';
  const settings: RoleEditorSettings = { id: createId(), name: '', creationMode };
  return addCreatorName(settings, defaultCreatorNameForMode(creationMode, author));
}

/**
 * Returns the settings of a stored role, without fields such as the role's last message.
 * `requestedMode` is the mode in which to edit the role, by default the role's current mode.
 */
export function getSettingsOfStoredRole(
  role: Contact,
  author: RoleAuthor,
  requestedMode?: string,
): RoleEditorSettings {
  const { id, name, serverId, templateId } = role;
  const creationMode = toEditorMode({ remoteMode: requestedMode ?? role.creationMode });
  const settings = {
    ...pickDefinedFields(role, BOT_PERSONA_KEYS),
    id,
    name,
    serverId,
    templateId,
    creationMode,
    // Older roles have a single `background` instead of the list `backgrounds`.
    backgrounds: resolveBackgrounds({ backgrounds: role.backgrounds, background: role.background }),
  };
  return addCreatorName(
    settings,
    role.creatorName ?? defaultCreatorNameForMode(creationMode, author),
  );
}
