import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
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
import { getReplySettingOptions, type ReplySettingKey } from './replySettingOptions';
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
  /** The setting whose options are shown. */
  const [openSetting, setOpenSetting] = useState<ReplySettingKey>();

  const renderRow = (key: ReplySettingKey) => {
    const { title, options } = getReplySettingOptions(key);
    const selected = options.find(({ value }) => value === settings[key]);
    return (
      <SettingRow
        title={title}
        value={selected?.shortLabel ?? selected?.label}
        onPress={() => setOpenSetting(key)}
      />
    );
  };

  return (
    <>
      <Navbar transparent title={t('回复设置')} />
      <ScrollView contentContainerClassName="gap-5 px-4 pb-8 pt-2">
        <ImmersiveStoryModeSwitch roleId={contact.id} />
        <SettingGroup title={t('回复偏好')}>
          {renderRow('disableActionDescription')}
          {renderRow('stickersFrequency')}
          {renderRow('pokeFrequency')}
          {renderRow('momentFrequency')}
          {renderRow('allowTransfer')}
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
        <SettingGroup title={t('角色语言')}>{renderRow('languageCode')}</SettingGroup>
        <BottomSafeAreaView />
      </ScrollView>
      {openSetting ? (
        <ResponseSettingsSelectModal
          show
          type={openSetting}
          value={settings[openSetting]}
          onSave={(value) => void saveReplySetting(contact, openSetting, value)}
          onClose={() => setOpenSetting(undefined)}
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
