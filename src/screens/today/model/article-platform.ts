import { hostOf, isOnHosts } from '@/core/net/host-names'

/** Where many people publish their articles; its icon stands beside their names. */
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
  // Where sites keep the icon that phones show for them.
  platform: { name, icon: `https://${domains[0]}/apple-touch-icon.png` },
}))

export function articlePlatform(address: string | null): ArticlePlatform | null {
  const host = hostOf(address ?? '')
  if (!host) return null
  return PLATFORMS.find(({ domains }) => isOnHosts(host, domains))?.platform ?? null
}
