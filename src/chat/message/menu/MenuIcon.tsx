import type { MenuEntryKey } from './menuEntries';
import {
  CopyMessageMenuIcon,
  DeleteMessageMenuIcon,
  EditMessageMenuIcon,
  FavoriteMenuIcon,
  QuoteMessageMenuIcon,
  RecallMessageMenuIcon,
  RegenerateMessageMenuIcon,
  ToVoiceMessageMenuIcon,
  TranscriptMenuIcon,
  TranslateMessageMenuIcon,
} from './menuIcons';

const MENU_ICONS = {
  edit: EditMessageMenuIcon,
  recall: RecallMessageMenuIcon,
  delete: DeleteMessageMenuIcon,
  regenerate: RegenerateMessageMenuIcon,
  cancel_translate: TranslateMessageMenuIcon,
  translate: TranslateMessageMenuIcon,
  copy: CopyMessageMenuIcon,
  to_voice: ToVoiceMessageMenuIcon,
  cancel_voice_text: TranscriptMenuIcon,
  voice_text: TranscriptMenuIcon,
  quote: QuoteMessageMenuIcon,
  cancel_favorite: FavoriteMenuIcon,
  favorite: FavoriteMenuIcon,
} satisfies Record<MenuEntryKey, unknown>;

export function MenuIcon({ name, color }: { name: MenuEntryKey; color: string }) {
  const EntryIcon = MENU_ICONS[name];
  return <EntryIcon color={color} />;
}
