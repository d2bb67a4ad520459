import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useProfile } from '@/core/profile';
import { Avatar, Button } from '@/ui/kit';
import { formatStatus, initialStatus } from './onlineStatus';
import { ProfileTextSheet } from './ProfileTextSheet';

export const UserNameMaxLength = 15;
const STATUS_MAX_LENGTH = 50;

/** Who the user is. Name and status are edited by a tap. */
export function ProfileHead() {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const [edited, setEdited] = useState<'name' | 'status'>();
  const close = () => setEdited(undefined);
  const status = formatStatus(profile.status, t);
  // What stands in for a missing picture is no address, and the avatar has its own.
  const picture = typeof profile.avatar === 'string' ? profile.avatar : undefined;

  return (
    <>
      <Avatar uri={picture} size={120} />
      <Button
        text={profile.name || t('点击设置昵称')}
        className="mt-3 min-h-11 px-4"
        textClassName="text-center text-[20px] font-bold leading-7 text-text"
        onPress={() => setEdited('name')}
      />
      <Button className="min-h-11 px-4" onPress={() => setEdited('status')}>
        {status ? (
          <Text className="text-center text-[14px] leading-5 text-text-muted">{status}</Text>
        ) : (
          <Text className="rounded-full border border-text-muted/40 px-3 py-1 text-[13px] text-text-muted">
            {`+ ${t('状态')}`}
          </Text>
        )}
      </Button>
      {edited === 'name' ? (
        <ProfileTextSheet
          field="name"
          title={t('昵称')}
          initialText={profile.name}
          maxLength={UserNameMaxLength}
          refusal={t('换一个昵称吧')}
          onClose={close}
        />
      ) : null}
      {edited === 'status' ? (
        <ProfileTextSheet
          field="status"
          title={t('状态')}
          placeholder={t('输入你的状态...')}
          initialText={initialStatus(profile.status, t)}
          maxLength={STATUS_MAX_LENGTH}
          refusal={t('状态包含敏感词，请修改后重试')}
          onClose={close}
        />
      ) : null}
    </>
  );
}
