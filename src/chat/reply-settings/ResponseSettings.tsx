import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { LANGUAGE_MAP } from '@/core/i18n';
import { useRouteParams } from '@/core/routes';
import {
  immersiveRoleplayEnabledMapAtom,
  immersiveRoleplayEntryVisibleAtom,
  setImmersiveRoleplayEnabled,
  useAtomValue,
} from '@/core/state';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import { BottomSafeAreaView, Navbar, RoleNotFound, SettingGroup, SettingRow } from '@/ui/kit';
import { MessageCountStepper } from './MessageCountStepper';
import { FREQUENCY_MAP, REPLY_SETTING_OPTIONS, type ReplySettingKey } from './replySettingOptions';
import { getReplySettings, saveReplySetting } from './replySettings';
import { ResponseSettingsSelectModal } from './ResponseSettingsSelectModal';

export function ResponseSettings() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id);
  return (
    <View className="flex-1 bg-background">
      {contact ? <ResponseSettingsList key={id} contact={contact} /> : <RoleNotFound />}
    </View>
  );
}

function ResponseSettingsList({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  const settings = getReplySettings(contact);
  const [openKind, setOpenKind] = useState<ReplySettingKey>();

  const choiceRow = (kind: ReplySettingKey, value?: string) => (
    <SettingRow
      title={t(REPLY_SETTING_OPTIONS[kind].title)}
      value={value}
      onPress={() => setOpenKind(kind)}
    />
  );
  const toAllowedText = (isAllowed: boolean) => t(isAllowed ? '允许' : '不允许');

  return (
    <>
      <Navbar transparent title={t('回复设置')} />
      <ScrollView contentContainerClassName="gap-5 px-4 pb-8 pt-2">
        <ImmersiveStoryModeSwitch roleId={contact.id} />
        <SettingGroup title={t('回复偏好')}>
          {choiceRow('disableActionDescription', toAllowedText(!settings.disableActionDescription))}
          {choiceRow('stickersFrequency', t(FREQUENCY_MAP[settings.stickersFrequency]))}
          {choiceRow('pokeFrequency', t(FREQUENCY_MAP[settings.pokeFrequency]))}
          {choiceRow('momentFrequency', t(FREQUENCY_MAP[settings.momentFrequency]))}
          {choiceRow('allowTransfer', toAllowedText(settings.allowTransfer))}
        </SettingGroup>
        <SettingGroup title={t('回复条数')}>
          <SettingRow
            title={t('最多回复条数')}
            note={t('设置角色一次最多回复几条消息')}
            right={
              <MessageCountStepper
                range={settings.msgRange}
                onChange={(range) => void saveReplySetting(contact, 'msgRange', range)}
              />
            }
          />
        </SettingGroup>
        <SettingGroup title={t('角色语言')}>
          {choiceRow('languageCode', LANGUAGE_MAP[settings.languageCode])}
        </SettingGroup>
        <BottomSafeAreaView />
      </ScrollView>
      {openKind ? (
        <ResponseSettingsSelectModal
          show
          type={openKind}
          value={settings[openKind]}
          onSave={(value) => void saveReplySetting(contact, openKind, value)}
          onClose={() => setOpenKind(undefined)}
        />
      ) : null}
    </>
  );
}

/**
 * A switch for immersive mode, in which the role replies with parts of a story. Hidden unless the
 * developer tools make it visible.
 */
function ImmersiveStoryModeSwitch({ roleId }: { roleId: string }) {
  const { t } = useTranslation();
  const isVisible = useAtomValue(immersiveRoleplayEntryVisibleAtom);
  const isOn = useAtomValue(immersiveRoleplayEnabledMapAtom)[roleId] ?? false;
  if (!isVisible) return null;
  return (
    <SettingGroup title={t('沉浸模式')}>
      <SettingRow
        title={t('沉浸剧情模式')}
        note={t('开启后每轮以单个气泡回复600至1000字繁体中文长文，其他回复设置暂不生效')}
        isOn={isOn}
        onToggle={(next) => setImmersiveRoleplayEnabled(roleId, next)}
      />
    </SettingGroup>
  );
}
