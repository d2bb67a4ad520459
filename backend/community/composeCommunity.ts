import type { Brief, Written } from './brief';
import { communityLines, neighbourIds, readTalk } from './lines';
import type { Line, Thread } from './lines';

function shuffle<T>(items: readonly T[]): T[] {
  return items
    .map((item) => ({ item, place: Math.random() }))
    .sort((a, b) => a.place - b.place)
    .map(({ item }) => item);
}

const between = (least: number, most: number) =>
  least + Math.floor(Math.random() * (most - least + 1));

/** What was never said comes first, then what was said longest ago; `before` begins with the newest. */
function byAge<T>(items: T[], before: string[], textOf: (item: T) => string): T[] {
  const ageOf = (item: T) => {
    const place = before.indexOf(textOf(item));
    return place < 0 ? before.length : place;
  };
  return shuffle(items).sort((a, b) => ageOf(b) - ageOf(a));
}

/** Writes a community by simple rules: whole conversations, each of which is told once. */
export function composeCommunity(request: string): string {
  const brief = JSON.parse(request) as Brief;
  const { names, talk, more } = communityLines[brief.language];
  const { before, role } = brief;
  const say = ({ by, text }: Line) => ({
    author: by === 'role' ? role.name : names[by],
    text: text.replaceAll('{name}', role.name),
  });

  function writeComments(count: number): Line[] {
    // Two short remarks make a new one when all have been used.
    const blank = /[\u3040-\u9fff]/.test(more[0] ?? '') ? '' : ' ';
    const pairs = more.flatMap((first) =>
      more.filter((second) => second !== first).map((second) => first + blank + second),
    );
    const fresh = [more, pairs].flatMap((texts) =>
      shuffle(texts.filter((text) => !before.includes(text))),
    );
    const speakers = shuffle(neighbourIds.filter((id) => names[id] !== brief.comments?.author));
    return fresh
      .slice(0, count)
      .map((text, at) => ({ by: speakers[at % speakers.length] ?? 'june', text }));
  }

  function writePosts({ byRole, byOthers }: { byRole: number; byOthers: number }): Thread[] {
    const threads = byAge(readTalk(talk), before, (thread) => say(thread).text);
    const own = threads.filter(({ by }) => by === 'role').slice(0, byRole);
    const others = threads.filter(({ by }) => by !== 'role');
    const mention = others.find(({ text }) => text.includes('@{name}'));
    const chosen = [mention, ...others.filter((thread) => thread !== mention)]
      .flatMap((thread) => thread ?? [])
      .slice(0, byOthers);
    const [first, ...rest] = own;
    return [...(first ? [first] : []), ...shuffle([...rest, ...chosen])];
  }

  const written: Written = {
    comments: writeComments(brief.comments?.count ?? 0).map(say),
    posts: (brief.posts ? writePosts(brief.posts) : []).map((thread) => ({
      ...say(thread),
      comments: thread.comments.slice(0, between(3, 5)).map(say),
    })),
  };
  return JSON.stringify(written);
}
