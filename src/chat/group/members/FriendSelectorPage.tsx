import type { PrimitiveAtom } from 'jotai';
import { useMemo } from 'react';
import { View } from 'react-native';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { runInBackground } from '@/core/diagnostics';
import { useTranslation } from '@/core/i18n/useTranslation';
import { atomStore, contactsAtom, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type RoleSummary } from '@/model';
import { goBackOrToTabs, Navbar } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { describeSelectedRoles } from './describeSelectedRoles';
import { RolePicker } from './RolePicker';

const SECTION_HEADER_HEIGHT = 58;

/** The selector either fills a page, or is embedded in a bottom sheet, which has its own title. */
type PageOrSheet =
  | { embedded?: false; title?: string; navbarBackgroundColor?: string }
  | { embedded: true; title?: undefined; navbarBackgroundColor?: undefined };

/** The roles to choose from: either the given list, or the user's roles that pass the filter. */
type OfferedRoles =
  | { candidateContacts: readonly RoleSummary[]; contactFilter?: undefined }
  | {
      candidateContacts?: undefined;
      /**
       * Must be the same function in each render. By default, accepts all roles except the official
       * assistant.
       */
      contactFilter?: (contact: Contact) => boolean;
    };

type FriendSelectorPageProps = PageOrSheet &
  OfferedRoles & {
    friendItemHeight: number;
    sectionHeaderHeight?: number;
    /** Whether to offer `EVERYONE_OPTION`, which replaces all other selected entries. */
    showEveryone?: boolean;
    maxFriends: number;
    /** The toast that is shown when the user selects more than `maxFriends` roles. */
    overLimitToast?: string;
    /**
     * Called when the user confirms the selection. While the returned promise is pending, further
     * presses on the button are ignored. By default, the screen closes.
     */
    onConfirm?: (
      selection: RoleSummary[],
      from: { currentPageName?: string },
    ) => Promise<void> | void;
    /**
     * Receives the confirmed selection. Cleared after `onConfirm`. Without `onConfirm`, the previous
     * screen reads and clears it.
     */
    selectionAtom: PrimitiveAtom<RoleSummary[]>;
    /** The name of the page in analytics. */
    trackPageName?: string;
    /** Describes the group in analytics events. */
    groupInfo?: AnalyticsProperties['content_info'];
    testIdPrefix?: string;
    /** Only used for the default of `testIdPrefix`: "SELECT_FRIENDS" becomes "select-friends". */
    pageName?: string;
  };

const isSelectable = ({ id, deleted }: Contact): boolean =>
  !deleted && id !== OFFICIAL_ASSISTANT_ID;

const toRoleSummary = ({ id, name, avatar }: Contact): RoleSummary => ({ id, name, avatar });

/** Lets the user select roles ("friends") and confirm them, on a page or in a bottom sheet. */
export function FriendSelectorPage({
  embedded = false,
  title,
  navbarBackgroundColor,
  friendItemHeight,
  sectionHeaderHeight = SECTION_HEADER_HEIGHT,
  candidateContacts,
  contactFilter = isSelectable,
  showEveryone = false,
  maxFriends,
  overLimitToast,
  onConfirm,
  selectionAtom,
  trackPageName,
  groupInfo,
  pageName = '',
  testIdPrefix = pageName.toLowerCase().replaceAll('_', '-'),
}: FriendSelectorPageProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const contacts = useAtomValue(contactsAtom);
  const roles = useMemo(
    () => candidateContacts ?? contacts.filter(contactFilter).map(toRoleSummary),
    [candidateContacts, contacts, contactFilter],
  );
  const { run } = useExclusiveTask();
  const background = embedded ? colors.surface : colors.chatBackground;

  const confirm = async (selection: RoleSummary[]): Promise<void> => {
    sensorTrack.click('select_role_click', {
      ...describeSelectedRoles(selection, roles, groupInfo),
      event_info: { current_page_name: trackPageName },
    });
    atomStore.set(selectionAtom, selection);
    if (!onConfirm) {
      goBackOrToTabs();
      return;
    }
    try {
      await onConfirm(selection, { currentPageName: trackPageName });
    } finally {
      atomStore.set(selectionAtom, []);
    }
  };

  return (
    <View
      className={embedded ? 'w-full shrink' : 'flex-1'}
      style={{ backgroundColor: rgbToHex(background) }}
    >
      {embedded ? null : (
        <Navbar
          title={title}
          backgroundColor={navbarBackgroundColor}
          transparent={!navbarBackgroundColor}
        />
      )}
      <RolePicker
        roles={roles}
        showEveryone={showEveryone}
        maxSelected={maxFriends}
        overLimitToast={overLimitToast ?? t('最多选择{{count}}位好友', { count: maxFriends })}
        appearance={{
          variant: embedded ? 'sheet' : 'page',
          background,
          rowHeight: friendItemHeight,
          headerHeight: sectionHeaderHeight,
        }}
        testIdPrefix={testIdPrefix}
        onConfirm={(selection) =>
          runInBackground(
            run(() => confirm(selection)),
            { module: 'group', operation: 'selectFriends' },
          )
        }
      />
    </View>
  );
}
