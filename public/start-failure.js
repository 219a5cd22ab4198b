// Without the app's own script there is nobody else to say that it didn't arrive. The build writes
// the texts above, by language.

function showFailure({ target }) {
  if (target.tagName !== 'SCRIPT' || document.getElementById('failure')) return
  let lang = navigator.language
  try {
    lang = localStorage.getItem('tavolin.language') ?? lang
  } catch {}
  const isHant = /-hant\b|^zh-(tw|hk|mo)\b/i.test(lang)
  const texts = TEXTS[isHant ? 'zh-Hant' : lang.split('-')[0]] ?? TEXTS.en
  const failure = document.createElement('div')
  failure.id = 'failure'
  failure.role = 'alert'
  for (const [i, tag] of ['h1', 'p', 'button'].entries()) {
    const part = failure.appendChild(document.createElement(tag))
    part.textContent = texts[i]
  }
  failure.lastChild.onclick = () => location.reload()
  const start = document.getElementById('start')
  start.removeAttribute('aria-hidden')
  start.append(failure)
}

// The errors of scripts reach nobody but their own elements and who listens on the way there.
addEventListener('error', showFailure, true)
// By then the page's own scripts have run. Of those that follow, the app tells itself.
addEventListener('DOMContentLoaded', () => removeEventListener('error', showFailure, true))
