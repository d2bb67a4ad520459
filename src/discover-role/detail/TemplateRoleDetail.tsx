import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { checkIsLoggedIn } from '@/core/api';
import { queryKeys } from '@/core/query';
import { useRouteParams } from '@/core/routes';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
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
import { findContactByTemplateId } from './findContact';
import { RoleLoadingPage, RoleUnavailablePage, type RolePageStatus } from './RoleLoadingPage';
import { useRolePageTracking } from './useRolePageTracking';
import { isOpenedFromWeb } from './web-link/openFromWeb';
import { useRedirectFromWebLink } from './web-link/useRedirectFromWebLink';
import { useTrackWebVisit } from './web-link/useTrackWebVisit';

interface TemplateRoleDetailParams {
  templateId: string;
  from: string;
  /** "true" if the user opened the page during sign-up. */
  isRegister: string;
  source_url: string;
}

interface TemplatePageData {
  status: RolePageStatus;
  /** Defined if `status` is "ready". */
  template?: TemplateRole;
  /** The user's own copy of the template. Undefined if the user has not added the role. */
  chatRole?: Contact;
  retry: () => void;
}

/** Loads a template, and finds the user's own copy of it. */
function useTemplatePageData(templateId?: string): TemplatePageData {
  // There is no need to listen for sign-ins, because each sign-in mounts all screens again.
  const canFetch = !!templateId && checkIsLoggedIn();
  const { data, isLoading, refetch } = useQuery({
    queryKey: [queryKeys.templateRoleDetail, templateId],
    queryFn: () => getTemplateRoleDetail(templateId ?? ''),
    enabled: canFetch,
  });
  const contacts = useAtomValue(contactsAtom);
  const template = data?.templateId ? data : undefined;
  const statusWithoutTemplate = isLoading ? 'loading' : 'unavailable';
  return {
    status: template ? 'ready' : statusWithoutTemplate,
    template,
    // The link and the server may use different ids for the same template, so search for both ids.
    chatRole: findContactByTemplateId(contacts, templateId, template?.templateId),
    retry: () => {
      if (canFetch) void refetch();
    },
  };
}

/** Shows a template (a ready-made role), and lets the user start a chat with the role. */
export function TemplateRoleDetail() {
  const params = useRouteParams<TemplateRoleDetailParams>();
  // The key resets the page when a link opens another template.
  return <TemplateRoleDetailLoader key={params.templateId} params={params} />;
}

function TemplateRoleDetailLoader({ params }: { params: Partial<TemplateRoleDetailParams> }) {
  const { t } = useTranslation();
  const templateId = params.templateId?.trim();
  const isRegister = params.isRegister === 'true';
  const isFromWeb = isOpenedFromWeb(params);
  const { status, template, chatRole, retry } = useTemplatePageData(templateId);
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
    chatRole,
    page: { id: templateId, title: template?.name },
  };
  useTrackWebVisit(isFromWeb && !isRegister ? visit : undefined);
  useRedirectFromWebLink({
    isFromWeb,
    isAddingOrAdded,
    chatRoleId: chatRole?.id,
    status,
    unavailableToastId: 'role-detail-unavailable',
  });

  if (status === 'loading') return <RoleLoadingPage text={t('加载中...')} />;
  if (!template) {
    // If a link on a website has opened this page, `useRedirectFromWebLink` is about to replace it.
    // Keep the loading page until then.
    return isFromWeb ? <RoleLoadingPage /> : <RoleUnavailablePage onRetry={retry} />;
  }
  const source = template.templateId
    ? {
        id: template.templateId,
        buildCopy: (copyId: string) => contactFromTemplate(template, copyId),
      }
    : undefined;
  const openChat = () => startChat({ chatRole, source });
  // Only visitors from Discover can start a chat here. All others, for example from a link on the
  // web, only view the role.
  const canStartChat = params.from === 'discover-role';
  return (
    <TemplateRolePage
      template={template}
      roleId={chatRole?.serverId || chatRole?.id}
      footer={
        canStartChat ? (
          <GradientButton text={t('去聊天')} isBusy={createLoading} onPress={openChat} />
        ) : (
          <OfficialRoleNote />
        )
      }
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

interface TemplateRolePageProps {
  template: TemplateRole;
  /** The id of the user's own copy of the template, for analytics. */
  roleId?: string;
  footer: React.ReactNode;
}

function TemplateRolePage({ template, roleId, footer }: TemplateRolePageProps) {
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
