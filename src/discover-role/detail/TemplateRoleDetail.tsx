import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { checkIsLoggedIn } from '@/core/api';
import { queryKeys } from '@/core/query';
import { useRouteParams } from '@/core/routes';
import { contactsAtom, useAtomValue } from '@/core/state';
import { RoleProfilePreview, shareRole } from '@/role-editor';
import { getTemplateRoleDetail, resolveBackgrounds, type TemplateRole } from '@/roles';
import {
  goBackOrToTabs,
  GradientButton,
  RoleProfileChromeButton,
  ShareGlass,
  ThemedText,
} from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { contactFromTemplate } from '../add/contactFromTemplate';
import { useStartChat } from '../add/useStartChat';
import { profileFromTemplate } from './profiles';
import { findContactByTemplate } from './findContact';
import { RoleLoadingPage, RoleUnavailablePage } from './RoleLoadingPage';
import { useRolePageTracking } from './useRolePageTracking';
import { isOpenedFromWeb } from './web-link/openFromWeb';
import { useRedirectFromWebLink } from './web-link/useRedirectFromWebLink';

interface RoleTemplateDetailsScreenParams {
  templateId: string;
  from: string;
  /** "true" if the user has opened the page during the sign-up. */
  isRegister: string;
  source_url: string;
}

type TemplateState =
  | { status: 'ready'; template: TemplateRole }
  | { status: 'loading'; template?: undefined }
  /** The template does not exist, or could not be loaded. */
  | { status: 'unavailable'; template?: undefined };

function useTemplate(templateId?: string): TemplateState & { refetch: () => unknown } {
  const { data, isLoading, refetch } = useQuery({
    queryKey: [queryKeys.templateRoleDetail, templateId],
    // Do not use `skipToken` to disable the query, because `refetch` would then fail.
    queryFn: () => getTemplateRoleDetail(templateId ?? ''),
    enabled: !!templateId && checkIsLoggedIn(),
  });
  if (data?.templateId) return { status: 'ready', template: data, refetch };
  return { status: isLoading ? 'loading' : 'unavailable', refetch };
}

/** Shows a template (a ready-made role), and lets the user start a chat with the role. */
export function TemplateRoleDetail() {
  const params = useRouteParams<RoleTemplateDetailsScreenParams>();
  // The key resets the page when a link opens another template.
  return <RoleTemplateDetailsLoader key={params.templateId} params={params} />;
}

function RoleTemplateDetailsLoader({
  params,
}: {
  params: Partial<RoleTemplateDetailsScreenParams>;
}) {
  const { t } = useTranslation();
  const templateId = params.templateId?.trim();
  const isRegister = params.isRegister === 'true';
  const isFromWeb = isOpenedFromWeb(params);
  const { status, template, refetch } = useTemplate(templateId);
  // The user's own copy of this template, if there is one. The copy may refer to the template by
  // the id in the link or by the id in the server's record.
  const chatRole = findContactByTemplate(
    useAtomValue(contactsAtom),
    templateId,
    template?.templateId,
  );
  const { startChat, createLoading, isAddingOrAdded } = useStartChat({ isRegister });

  const guide = isRegister ? 'GUIDE_' : '';
  useRolePageTracking({
    pageName: `${guide}DEFAULT_CHARACTER_DETAIL`,
    sourcePage: `${guide}DISCOVER_CHARACTER_LIST`,
    id: templateId,
    title: template?.name,
    chatRoleId: chatRole?.id,
  });
  const visit = {
    sourceUrl: params.source_url,
    linkId: templateId,
    shownPage: { id: templateId, title: template?.name },
  };
  useRedirectFromWebLink({
    isFromWeb,
    chatRole,
    isChatRequested: isAddingOrAdded,
    status,
    unavailableToastId: 'role-detail-unavailable',
    visit: isRegister ? undefined : visit,
  });

  if (status === 'loading') return <RoleLoadingPage text={t('加载中...')} />;
  if (status === 'unavailable') {
    // If a link on a website has opened this page, `useRedirectFromWebLink` is about to replace it.
    // Keep the loading page until then.
    return isFromWeb ? <RoleLoadingPage /> : <RoleUnavailablePage onRetry={() => void refetch()} />;
  }
  const openChat = () =>
    void startChat({ chatRole, buildContact: (id) => contactFromTemplate(template, id) });
  const chatButton = (
    <GradientButton text={t('去聊天')} isBusy={createLoading} onPress={openChat} />
  );
  return (
    <RoleTemplateDetailsPage
      template={template}
      roleId={chatRole?.serverId || chatRole?.id}
      footer={params.from === 'discover-role' ? chatButton : <OfficialRoleNote />}
    />
  );
}

function OfficialRoleNote() {
  const { t } = useTranslation();
  const { lineSecondary } = FIGMA_COLOR_TOKENS[useTheme().colorScheme];
  return (
    <ThemedText type="sm" className="py-2 text-center" style={{ color: lineSecondary }}>
      {t('当前为官方角色，暂不支持编辑')}
    </ThemedText>
  );
}

interface RoleTemplateDetailsPageProps {
  template: TemplateRole;
  /** The id of the user's own copy of the template, for analytics. */
  roleId?: string;
  footer: React.ReactNode;
}

function RoleTemplateDetailsPage({ template, roleId, footer }: RoleTemplateDetailsPageProps) {
  const { t } = useTranslation();
  const { templateId = '', avatar, name: characterName = '' } = template;
  const profile = useMemo(() => profileFromTemplate(template), [template]);
  const backgrounds = useMemo(() => resolveBackgrounds({ avatar }), [avatar]);
  return (
    <RoleProfilePreview
      backgrounds={backgrounds}
      profile={profile}
      onClose={goBackOrToTabs}
      headerRight={
        <RoleProfileChromeButton
          accessibilityLabel={t('分享')}
          onPress={() => void shareRole(templateId, t, { templateId, characterName, roleId })}
        >
          <ShareGlass size={40} />
        </RoleProfileChromeButton>
      }
      footer={footer}
    />
  );
}
