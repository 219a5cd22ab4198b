import { hostOf, isOnHosts } from '@/core/net/host-names'

/** A site on which many authors publish. Its icon is shown beside their names. */
export type ArticlePlatform = { name: string; icon: string }

const PLATFORMS = [
  { name: 'note', domains: ['note.com', 'note.mu'] },
  { name: 'Substack', domains: ['substack.com'] },
  { name: 'Zenn', domains: ['zenn.dev'] },
  {
    name: 'はてなブログ',
    domains: [
      'hatenablog.com',
      'hatenablog.jp',
      'hateblo.jp',
      'hatenadiary.com',
      'hatenadiary.jp',
      'hatenadiary.org',
    ],
  },
  { name: 'Ameba', domains: ['ameblo.jp', 'ameba.jp'] },
  { name: 'Qiita', domains: ['qiita.com'] },
].map(({ name, domains }) => ({
  domains,
  // The standard location of a site's icon for phones.
  platform: { name, icon: `https://${domains[0]}/apple-touch-icon.png` },
}))

export function articlePlatform(address: string | null): ArticlePlatform | null {
  const host = hostOf(address ?? '')
  if (!host) return null
  return PLATFORMS.find(({ domains }) => isOnHosts(host, domains))?.platform ?? null
}
