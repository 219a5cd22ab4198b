import { Readability } from '@mozilla/readability'

// Of a page with tens of thousands of elements, the library asks every single one for things that take
// our DOM long. These are the same questions, asked in quicker ways.

type Inner = {
  _isProbablyVisible(element: Element): boolean
  _isValidByline(element: Element, names: string): boolean
  _getAllNodesWithTag(within: Element, tags: readonly string[]): Iterable<Element>
}

const MAY_BE_BYLINE = /byline|author|dateline|writtenby/i

/** Looks for the article of a lean page. */
export function quickReader(document: Document, charThreshold: number) {
  const reader = new Readability(document, {
    serializer: node => node as HTMLElement,
    // With less it looks again, more and more generously, and takes in what stands around.
    charThreshold,
  })
  const { _isValidByline, _getAllNodesWithTag } = reader as unknown as Inner
  const quick: Inner = {
    // A lean page has nothing else.
    _isProbablyVisible: () => true,
    _isValidByline(element, names) {
      const says = `${names} ${element.getAttribute('rel')} ${element.getAttribute('itemprop')}`
      return MAY_BE_BYLINE.test(says) && _isValidByline.call(this, element, names)
    },
    _getAllNodesWithTag(within, tags) {
      const [tag = '', ...others] = tags
      return others.length === 0
        ? within.getElementsByTagName(tag)
        : _getAllNodesWithTag.call(this, within, tags)
    },
  }
  return Object.assign(reader, quick)
}
