import type { Brief, Written } from './brief';
import { composePosts } from './composePosts';
import { communityLines, neighbourIds } from './lines';
import type { Line } from './lines';
import { getNeighbours } from './neighbours';

function shuffle<T>(items: readonly T[]): T[] {
  return items
    .map((item) => ({ item, place: Math.random() }))
    .sort((a, b) => a.place - b.place)
    .map(({ item }) => item);
}

/** Returns comments that do not exist on the post yet. */
function composeComments({ language, before, role, comments }: Brief): Line[] {
  if (!comments) return [];
  const names = getNeighbours(language, role.name);
  const { more } = communityLines[language];
  // When all short comments have been used, combine two of them.
  const blank = /[\u3040-\u9fff]/.test(more[0] ?? '') ? '' : ' ';
  const pairs = more.flatMap((first) =>
    more.filter((second) => second !== first).map((second) => first + blank + second),
  );
  const fresh = [more, pairs].flatMap((texts) =>
    shuffle(texts.filter((text) => !before.includes(text))),
  );
  const speakers = shuffle(neighbourIds.filter((id) => names[id] !== comments.author));
  return fresh
    .slice(0, comments.count)
    .map((text, index) => ({ by: speakers[index % speakers.length] ?? 'june', text }));
}

/** Writes posts or comments without a model, from prepared texts. */
export function composeCommunity(request: string): string {
  const brief = JSON.parse(request) as Brief;
  const { language, role } = brief;
  const names = getNeighbours(language, role.name);
  const say = ({ by, text }: Line) => ({
    author: by === 'role' ? role.name : names[by],
    text: text.replaceAll('{name}', () => role.name),
  });

  // The role's own post comes first.
  const [first, ...rest] = composePosts(brief);
  const written: Written = {
    comments: composeComments(brief).map(say),
    posts: (first ? [first, ...shuffle(rest)] : []).map((thread) => ({
      ...say(thread),
      comments: thread.comments.map(say),
    })),
  };
  return JSON.stringify(written);
}
