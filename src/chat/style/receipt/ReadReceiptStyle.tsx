/*
 * Lets the user try out read receipt styles and save one for a chat. A tap on a tile only changes
 * local state, which updates the preview, the marked tile and the save bar together. The chat's
 * style changes through `save`, which receives the navigation back as its callback.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { goBackOrToTabs, ListPlaceholder, Navbar } from '@/ui/kit';
import { getRolePageInfo } from '../getRolePageInfo';
import { SaveBar } from '../page/SaveBar';
import { StyleListWithPreview } from '../page/StyleListWithPreview';
import { StyleTiles } from '../page/StyleTiles';
import { useChatStyle } from '../useChatStyle';
import { useSaveChatStyle, type ChatStyleChange } from '../useSaveChatStyle';
import { ReadReceiptStylePreview } from './ReadReceiptStylePreview';
import { StyleCard } from './StyleCard';
import { useReadReceiptOptions, type ReadReceiptOption } from './useReadReceiptOptions';

/** Sends a page view to analytics each time the screen gets the focus. */
function useTrackPageView(roleId: string): void {
  // `useFocusEffect` runs its effect again when the callback changes, so without `useCallback`
  // each render on a focused screen would send another page view.
  useFocusEffect(
    useCallback(
      () => sensorTrack.enterPage('/chat/read-receipt-style', getRolePageInfo(roleId)),
      [roleId],
    ),
  );
}

const buildReadReceiptStyleChange = (
  roleId: string,
  { id }: ReadReceiptOption,
): ChatStyleChange => ({
  // The server resets the style to the default if the id is null.
  changes: { readStyleItemId: id ?? null },
  onAccepted: () =>
    sensorTrack.click('edit_settings_click', {
      page_info: getRolePageInfo(roleId),
      content_info: { id, title: 'read_style' },
    }),
});

/** The screen where the user chooses the style of a chat's read receipts. */
export function ReadReceiptStyle() {
  const { t } = useTranslation();
  const { id: roleId = '' } = useRouteParams<{ id: string }>();
  // Undefined while no contact is found for the role. The hooks below accept that.
  const cid = useContact(roleId).contact?.cid;
  useTrackPageView(roleId);

  const { options, listState } = useReadReceiptOptions();
  const styleInUse = useChatStyle(cid).resolvedStyle.readReceiptStyleKey;
  // Stays undefined until the first tap, so that a style in use that loads late can still become
  // the selection.
  const [chosenOption, setChosenOption] = useState<ReadReceiptOption>();
  // Derived instead of stored. If the user taps another tile and then the one in use, both keys
  // are equal again, and the save bar shows the style as in use.
  const selectedStyle = chosenOption?.key ?? styleInUse;
  // Without a tap there is no change to save, so the hook gets undefined.
  const { canSave, save } = useSaveChatStyle(
    cid,
    chosenOption && buildReadReceiptStyleChange(roleId, chosenOption),
  );

  // Records the tap in analytics even if the user never saves the style.
  const choose = (option: ReadReceiptOption) => {
    sensorTrack.click('content_click', {
      page_info: getRolePageInfo(roleId),
      content_info: { id: option.id, type: 'READ_STYLE' },
    });
    setChosenOption(option);
  };
  return (
    <View className="flex-1 bg-surface">
      <Navbar transparent title={t('已读样式')} />
      <StyleListWithPreview
        preview={<ReadReceiptStylePreview styleKey={selectedStyle} cid={cid} />}
        title={t('已读样式')}
      >
        {options ? (
          <StyleTiles
            label={t('已读样式')}
            gap={5}
            rowGap={12}
            items={options}
            renderTile={(option) => (
              <StyleCard
                option={option}
                isChosen={option.key === selectedStyle}
                onPress={() => choose(option)}
              />
            )}
          />
        ) : (
          <ListPlaceholder {...listState} />
        )}
      </StyleListWithPreview>
      <SaveBar
        isSaved={selectedStyle === styleInUse}
        disabled={!canSave}
        onSave={() => void save(goBackOrToTabs)}
      />
    </View>
  );
}
