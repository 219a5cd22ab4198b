// Generates NOTICES.txt, the licences of everything in the app: npm run notices
// The packages come from the source maps of both bundles: this leaves out build tools, and misses
// nothing that is bundled.
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join, relative } from 'node:path'
import { mustRun, root } from './steps/run.mjs'

const isLicence = file =>
  /(^|-)(licen[cs]e|copying|notice|ofl)/i.test(file) && !/\.(m?js|tsx?)$/.test(file)

function mapsIn(folder) {
  const entries = readdirSync(folder, { recursive: true, withFileTypes: true })
  return entries
    .filter(entry => entry.name.endsWith('.map'))
    .map(entry => join(entry.parentPath ?? entry.path, entry.name))
}

/** Returns the folders, below node_modules, of all packages in a source map. */
function packagesOf(map) {
  const { sources } = JSON.parse(readFileSync(map, 'utf8'))
  return sources.flatMap(source => {
    const inside = source.match(/^.*node_modules\/(?:@[^/]+\/)?[^/]+/)?.[0]
    return inside ? [inside.slice(inside.indexOf('node_modules'))] : []
  })
}

/** Packages that are bundled with their dependencies in one file, which source maps don't list. */
const WHOLE = ['node_modules/linkedom']

function withNeeds(folder) {
  const { dependencies = {} } = JSON.parse(readFileSync(join(root, folder, 'package.json'), 'utf8'))
  return [folder, ...Object.keys(dependencies).flatMap(name => withNeeds(placeOf(name, folder)))]
}

/** Returns the folder from which a package loads another one. */
function placeOf(name, folder) {
  const place = join(folder, 'node_modules', name)
  return existsSync(join(root, place)) ? place : placeOf(name, dirname(folder))
}

/** Returns the package's licences, including a folder with those of bundled native code. */
function licencesIn(path) {
  const entries = readdirSync(path, { withFileTypes: true })
  const own = entries.filter(entry => entry.isFile() && isLicence(entry.name))
  const folders = entries.filter(entry => entry.isDirectory() && /licen[cs]es$/i.test(entry.name))
  const others = folders.flatMap(({ name }) =>
    readdirSync(join(path, name)).flatMap(file => (/\.txt$/.test(file) ? join(name, file) : [])),
  )
  return [...own.map(({ name }) => name), ...others]
}

function noticeOf(folder) {
  const path = join(root, folder)
  const { name, version, license } = JSON.parse(readFileSync(join(path, 'package.json'), 'utf8'))
  const text = licencesIn(path)
    .map(file => readFileSync(join(path, file), 'utf8').trim())
    .join('\n\n')
  return `==== ${name} ${version} ====\n\n${text || `Licence: ${license}`}\n`
}

/** Returns the licences of data made from other people's work. They are next to the data. */
function dataNotices() {
  const entries = ['src', 'assets', 'tests/world/demo'].flatMap(top =>
    readdirSync(join(root, top), { recursive: true, withFileTypes: true }).map(entry => ({
      ...entry,
      path: join(entry.parentPath ?? entry.path, entry.name),
      name: entry.name,
    })),
  )
  return entries
    .filter(({ name }) => isLicence(name))
    .map(({ path }) => path)
    .sort()
    .map(
      path =>
        `==== ${relative(root, dirname(path))} ====\n\n${readFileSync(path, 'utf8').trim()}\n`,
    )
}

const folder = mkdtempSync(join(tmpdir(), 'notices-'))
const packages = new Set()
for (const platform of ['web', 'android']) {
  const out = join(folder, platform)
  await mustRun(`Bundling for ${platform}`, [
    ...['npx', 'expo', 'export', '-p', platform, '--source-maps', '--output-dir', out],
  ])
  for (const map of mapsIn(out)) for (const name of packagesOf(map)) packages.add(name)
}
rmSync(folder, { recursive: true })
for (const whole of WHOLE)
  if (packages.has(whole)) for (const name of withNeeds(whole)) packages.add(name)

const bundled = [...packages].filter(name => existsSync(join(root, name, 'package.json'))).sort()
const head = 'Tavolin contains the following software. Made by scripts/make-notices.mjs.\n'
writeFileSync(
  join(root, 'NOTICES.txt'),
  [head, ...new Set(bundled.map(noticeOf)), ...dataNotices()].join('\n'),
)
console.log(`NOTICES.txt: ${bundled.length} packages`)
