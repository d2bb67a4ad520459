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
import { findCopyOfTemplate } from './findUserRole';
import { LoadingPage, RoleUnavailablePage, type RolePageStatus } from './LoadingPage';
import { useRolePageTracking } from './useRolePageTracking';
import { isOpenedFromWeb } from './web-link/openFromWeb';
import { useWebLink } from './web-link/useWebLink';

interface TemplateRoleParams {
  templateId: string;
  from: string;
  isRegister: string;
  source_url: string;
}

function useTemplate(templateId?: string) {
  const { data, isLoading, refetch } = useQuery({
    queryKey: [queryKeys.templateRoleDetail, templateId],
    // `refetch` also calls this function while the query is disabled, so do not use `skipToken`.
    queryFn: () => getTemplateRoleDetail(templateId ?? ''),
    enabled: !!templateId && checkIsLoggedIn(),
  });
  const template = data?.templateId ? data : undefined;
  const statusWithoutTemplate: RolePageStatus = isLoading ? 'loading' : 'unavailable';
  return { template, status: template ? 'ready' : statusWithoutTemplate, refetch } as const;
}

/** The page of a template. The key resets the page when a link opens another template. */
export function TemplateRoleDetail() {
  return <TemplatePageLoader key={useRouteParams<TemplateRoleParams>().templateId} />;
}

function TemplatePageLoader() {
  const { t } = useTranslation();
  const params = useRouteParams<TemplateRoleParams>();
  const templateId = params.templateId?.trim();
  const isRegister = params.isRegister === 'true';
  const isFromWeb = isOpenedFromWeb(params);
  const { template, status, refetch } = useTemplate(templateId);
  const linkedRole = findCopyOfTemplate(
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
    linkedId: linkedRole?.id,
  });
  useWebLink({
    isFromWeb,
    userRole: linkedRole,
    isChatRequested: isAddingOrAdded,
    status,
    unavailableToastId: 'role-detail-unavailable',
    visit: isRegister
      ? undefined
      : {
          sourceUrl: params.source_url,
          linkId: templateId,
          shownPage: { id: templateId, title: template?.name },
        },
  });

  if (status === 'loading') return <LoadingPage text={t('加载中...')} />;
  if (!template) {
    // If a link on a website has opened this page, `useWebLink` is about to replace it. Keep the
    // loading page until then.
    return isFromWeb ? <LoadingPage /> : <RoleUnavailablePage onRetry={() => void refetch()} />;
  }
  const openChat = () =>
    void startChat({ linkedRole, buildContact: (id) => contactFromTemplate(template, id) });
  const chatButton = (
    <GradientButton text={t('去聊天')} isBusy={createLoading} onPress={openChat} />
  );
  return (
    <TemplatePage
      template={template}
      roleId={linkedRole?.serverId || linkedRole?.id}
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

interface TemplatePageProps {
  template: TemplateRole;
  /** The id of the user's own copy of the template, for analytics. */
  roleId?: string;
  footer: React.ReactNode;
}

function TemplatePage({ template, roleId, footer }: TemplatePageProps) {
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
