import { useFocusEffect } from 'expo-router';
import { createElement, type FunctionComponent, lazy, useCallback, useState } from 'react';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { waitForTexts } from '@/core/i18n';
import { files } from '@/platform/files';
import { loadPiece } from '@/platform/pieces';

interface Piece<Content> {
  /** Once it has been loaded. */
  content?: Content;
  load: () => Promise<Content>;
}

function piece<Content>(
  read: () => Promise<Content>,
  before?: () => Promise<unknown>,
): Piece<Content> {
  const self: Piece<Content> = {
    load: async () => {
      await before?.();
      // Screens look up texts and stored pictures while they draw.
      const [content] = await Promise.all([loadPiece(read), waitForTexts(), files.ready]);
      self.content = content;
      return content;
    },
  };
  return self;
}

/*
 * A browser loads the app in steps: the first page, the sign-in, what runs for as long as the app
 * does, the screens nearby. An area comes when one of its screens is first opened. `inSteps.js` sees
 * to it that what two pieces share stays out of the first load. For its sake, too, the files of the
 * first page import single files of other rooms where a room's door brings more than they need.
 */
const signIn = piece(() => import('./sign-in'));
const startup = piece(() => import('./startup'), signIn.load);
const nearby = piece(() => import('./nearby'), startup.load);
const shared = piece(() => import('./shared'), nearby.load);
const area = <Content>(read: () => Promise<Content>) => piece(read, shared.load);

// A signed-out user sees nothing until this has loaded, so it starts right away.
if (!hasCompletedSignIn()) void signIn.load();

const areas = {
  account: area(() => import('./areas/account')),
  call: area(() => import('./areas/call')),
  chat: area(() => import('./areas/chat')),
  community: area(() => import('./areas/community')),
  devtools: area(() => import('./areas/devtools')),
  'discover-role': area(() => import('./areas/discover-role')),
  economy: area(() => import('./areas/economy')),
  'gift-shop': area(() => import('./areas/gift-shop')),
  group: area(() => import('./areas/group')),
  moments: area(() => import('./areas/moments')),
  'role-editor': area(() => import('./areas/role-editor')),
  'sign-in': signIn,
};

type Areas = { [Area in keyof typeof areas]: Awaited<ReturnType<(typeof areas)[Area]['load']>> };

type ComponentName<Content> = {
  [Name in keyof Content]: Content[Name] extends FunctionComponent<never> ? Name : never;
}[keyof Content];

type PropsOf<Component> = Component extends FunctionComponent<infer Props> ? Props : never;

function componentOf<Content, Name extends ComponentName<Content>>(
  source: Piece<Content>,
  name: Name,
): FunctionComponent<PropsOf<Content[Name]>> {
  const pick = (content: Content) => content[name] as FunctionComponent<object>;
  const Lazy = lazy(async () => ({ default: pick(await source.load()) }));
  return function Later(props) {
    // A lazy component suspends when it is first drawn even if its code is there, and React then
    // holds back the screen for a moment. The choice stays, so that nothing is mounted twice.
    const [component] = useState(() => (source.content ? pick(source.content) : Lazy));
    return createElement(component, props as object);
  };
}

export const StartupTasks = componentOf(startup, 'StartupTasks');

/** By then a screen stands still. */
const PAUSE = 500;

/** Reads an area while the user looks at the screen that leads there. */
export function useReadAhead(area: keyof Areas, isWanted = true): void {
  useFocusEffect(
    useCallback(() => {
      if (!isWanted) return undefined;
      // A failure shows where the area is needed.
      const timer = setTimeout(() => void areas[area].load().catch(() => undefined), PAUSE);
      return () => clearTimeout(timer);
    }, [area, isWanted]),
  );
}

function readAhead<Props>(
  Page: FunctionComponent<Props>,
  area: keyof Areas,
): FunctionComponent<Props> {
  return function Looked(props) {
    useReadAhead(area);
    return createElement(Page as FunctionComponent<object>, props as object);
  };
}

/**
 * A screen, or another component, that loads soon after the first page, and the area where most of
 * its presses lead.
 */
export function later<Name extends ComponentName<typeof import('./nearby')>>(
  name: Name,
  next?: keyof Areas,
) {
  const Page = componentOf(nearby, name);
  return next ? readAhead(Page, next) : Page;
}

/** A screen of an area. */
export const screen = <Area extends keyof Areas, Name extends ComponentName<Areas[Area]>>(
  area: Area,
  name: Name,
) => componentOf(areas[area] as Piece<unknown> as Piece<Areas[Area]>, name);
