/*
 * Checks the posts that are composed from prepared texts instead of by a model, in all five
 * languages. Each brief goes in as JSON and the posts come back as JSON, as they would with a
 * model. `composeAllPosts` feeds the counts of earlier posts into the next brief until no post
 * comes back.
 */
import { getDefaultRoles } from '../seed/roles';
import type { Locale } from '../http/texts';
import type { GeneratedPostsAndComments, PostOrCommentWritingTask } from './communityBrief';
import { composePostsAndCommentsJson } from './composePostsAndCommentsJson';
import { getFictionalUserNames } from './neighbours';

const composePosts = (
  brief: Partial<PostOrCommentWritingTask>,
): GeneratedPostsAndComments['posts'] =>
  (
    JSON.parse(
      composePostsAndCommentsJson(
        JSON.stringify({ language: 'en', others: [], before: [], ...brief }),
      ),
    ) as GeneratedPostsAndComments
  ).posts;

/** Generates posts until the community has nothing new to tell. */
function composeAllPosts(language: Locale, index: number): GeneratedPostsAndComments['posts'] {
  const { nickname: name = '', persona: about } = getDefaultRoles(language)[index]!;
  const told: GeneratedPostsAndComments['posts'] = [];
  for (;;) {
    // Only these counts tell the composer what has been used, because the list of earlier texts
    // stays empty. The role's `id` must therefore be the same in each round: the order of the
    // posts depends on it.
    const byRole = told.filter(({ author }) => author === name).length;
    const before = { byRole, byOthers: told.length - byRole };
    const role = { id: `bot ${index}`, name, about };
    const posts = composePosts({ language, role, posts: { byRole: 1, byOthers: 4, before } });
    if (posts.length === 0) return told;
    told.push(...posts);
  }
}

it.each<Locale>(['en', 'zh-TW', 'ja', 'ko', 'id'])(
  'composes many posts in %s without repetition, and different ones for each role',
  (language) => {
    const [one, other] = [0, 1].map((index) => composeAllPosts(language, index)) as [
      GeneratedPostsAndComments['posts'],
      GeneratedPostsAndComments['posts'],
    ];
    const texts = one.map(({ text }) => text);
    expect(texts.length).toBeGreaterThan(80);
    expect(new Set(texts).size).toBe(texts.length);
    expect(texts.join()).not.toMatch(/[{}]|undefined/);
    // All communities use the same prepared posts, in different orders. So a few of the first ten
    // posts may be the same in both communities.
    const shared = texts
      .slice(0, 10)
      .filter((text) => other.slice(0, 10).some((post) => post.text === text));
    expect(shared.length).toBeLessThan(4);
  },
);

it('roles post facts from their persona in the first person', () => {
  const role = {
    id: 'b',
    name: 'Ada',
    about: 'You fly an airship. She is late.\n\nYou never lie.',
  };
  const before = { byRole: 0, byOthers: 0 };
  const texts = composePosts({ role, posts: { byRole: 9, byOthers: 0, before } }).map(
    ({ text }) => text,
  );
  expect(texts.filter((text) => text.includes('I fly an airship.'))).toHaveLength(1);
  expect(texts.join()).not.toContain('I never lie');
});

it.each<[Locale, string]>([
  ['en', 'Pia'],
  ['en', 'June Carter'],
  ['ja', 'レオ'],
  ['zh-TW', '珊珊'],
  ['id', 'nenek dora'],
])('in %s no neighbour shares a name with the role %s', (language, role) => {
  const names = Object.values(getFictionalUserNames(language, role));
  // Only the first word of the role's name counts, in lower case: "June Carter" must keep "june"
  // out of all eight names.
  const [first = ''] = role.toLowerCase().split(' ');
  expect(names.join().toLowerCase()).not.toContain(first);
  expect(new Set(names).size).toBe(8);
});
