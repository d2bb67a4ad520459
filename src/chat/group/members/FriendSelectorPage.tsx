import type { PrimitiveAtom } from 'jotai';
import { lazy, Suspense, useMemo } from 'react';
import { View } from 'react-native';
import { sensorTrack, type TrackProperties } from '@/core/analytics';
import { useTranslation } from '@/core/i18n/useTranslation';
import { contactsAtom, store, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type PickedRole } from '@/model';
import { loadPiece } from '@/platform/pieces';
import { goBackOrToTabs, LoadingState, Navbar } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { FriendRow } from './FriendRow';
import { FriendSelectorFooter } from './FriendSelectorFooter';
import { EVERYONE, EVERYONE_ID } from './toggleFriend';
import { useFriendSelection } from './useFriendSelection';

/** It brings the readings of all Chinese characters along. */
const FriendList = lazy(async () => ({
  default: (await loadPiece(() => import('./FriendList'))).FriendList,
}));

const SECTION_HEADER_HEIGHT = 58;

const isSelectable = ({ id, deleted }: Contact): boolean =>
  !deleted && id !== OFFICIAL_ASSISTANT_ID;

interface FriendSelectorProps {
  title?: string;
  /** In upper snake case; it names the controls when `testIdPrefix` does not. */
  pageName?: string;
  testIdPrefix?: string;
  maxFriends: number;
  friendItemHeight: number;
  /** Who of the user's roles can be chosen. It has to stay the same between two drawings. */
  contactFilter?: (contact: Contact) => boolean;
  /** Takes the place of the user's roles. */
  candidateContacts?: readonly PickedRole[];
  showEveryone?: boolean;
  /** Where a confirmed selection is left. */
  selectionAtom: PrimitiveAtom<PickedRole[]>;
  overLimitToast?: string;
  /** It stands in a sheet, not on a screen of its own. */
  embedded?: boolean;
  sectionHeaderHeight?: number;
  navbarBackgroundColor?: string;
  trackPageName?: string;
  groupInfo?: TrackProperties['content_info'];
  /** Without it the screen closes. */
  onConfirm?: (selection: PickedRole[], from: { currentPageName?: string }) => Promise<void> | void;
}

/** Lets the user choose among their roles. */
export function FriendSelectorPage({
  title,
  pageName = '',
  testIdPrefix = pageName.toLowerCase().replaceAll('_', '-'),
  maxFriends,
  friendItemHeight,
  contactFilter = isSelectable,
  candidateContacts,
  showEveryone = false,
  selectionAtom,
  overLimitToast,
  embedded = false,
  sectionHeaderHeight = SECTION_HEADER_HEIGHT,
  navbarBackgroundColor,
  trackPageName,
  groupInfo,
  onConfirm,
}: FriendSelectorProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const contacts = useAtomValue(contactsAtom);
  const friends = useMemo(
    () =>
      candidateContacts ??
      contacts.filter(contactFilter).map(({ id, name, avatar }) => ({ id, name, avatar })),
    [candidateContacts, contacts, contactFilter],
  );
  const { selection, toggle } = useFriendSelection(
    maxFriends,
    overLimitToast ?? t('最多选择{{count}}位好友', { count: maxFriends }),
  );
  const isEveryone = selection[0]?.id === EVERYONE_ID;
  const chosen = isEveryone && candidateContacts ? candidateContacts : selection;
  const background = rgbToHex(embedded ? colors.surface : colors.chatBackground);
  const rowTestID = `${testIdPrefix}-friend-option`;

  const confirm = () => {
    if (selection.length === 0) return;
    sensorTrack.click('select_role_click', {
      content_info: { content: joinIds(isEveryone ? (candidateContacts ?? contacts) : selection) },
      group_info:
        isEveryone && candidateContacts?.length
          ? {
              ...groupInfo,
              id: joinIds(candidateContacts),
              title: candidateContacts.map(({ name }) => name).join('、'),
            }
          : groupInfo,
      event_info: { current_page_name: trackPageName },
    });
    store.set(selectionAtom, selection);
    if (onConfirm) void onConfirm(selection, { currentPageName: trackPageName });
    else goBackOrToTabs();
  };

  return (
    <View className={embedded ? 'w-full shrink' : 'flex-1'} style={{ backgroundColor: background }}>
      {embedded ? null : (
        <Navbar
          title={title}
          backgroundColor={navbarBackgroundColor}
          transparent={!navbarBackgroundColor}
        />
      )}
      {showEveryone ? (
        <FriendRow
          friend={EVERYONE}
          isSelected={isEveryone}
          height={friendItemHeight}
          testID={rowTestID}
          isFirst
          isLast
          isMuted={embedded}
          onToggle={toggle}
        />
      ) : null}
      <Suspense fallback={<LoadingState />}>
        <FriendList
          friends={friends}
          selection={selection}
          rowHeight={friendItemHeight}
          headerHeight={sectionHeaderHeight}
          rowTestID={rowTestID}
          embedded={embedded}
          background={background}
          onToggle={toggle}
        />
      </Suspense>
      <FriendSelectorFooter
        faces={chosen}
        current={chosen.length}
        max={maxFriends}
        // Everyone can be chosen of a group whose members are not known yet.
        disabled={selection.length === 0}
        embedded={embedded}
        buttonTestID={`${testIdPrefix}-confirm-button`}
        onConfirm={confirm}
      />
    </View>
  );
}

const joinIds = (entries: readonly { id: string }[]): string =>
  entries.map(({ id }) => id).join(',');
