import type { ChatGroup } from '@/model';
import { isPinned } from '../listConversations';
import { ChatMenu, type MenuPlace } from './ChatMenu';
import { askToDismissGroup } from './dismissGroup';
import { setGroupPinned } from './pinGroup';

export function GroupMenu({ group, ...place }: MenuPlace & { group: ChatGroup }) {
  return (
    <ChatMenu
      {...place}
      name={group.name}
      isPinned={isPinned(group)}
      onPin={(pinned) => setGroupPinned(group, pinned)}
      onDelete={() => askToDismissGroup(group)}
    />
  );
}
