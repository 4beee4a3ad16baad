/*
 * Serves one fixed page that lists the query parameters it was opened with. The server doesn't
 * look at them: the page's own script does, in the browser.
 */
import { site } from '../core/site.ts'

/** Plays the operator's customer service where that is another site: it shows who comes, and with what. */
const PAGE = `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>在线客服</title>
<style>
  body { margin: 0; padding: 16px; background: #f6f6f8; color: #1d1b20; font: 15px/1.6 sans-serif }
  dl { padding: 16px; border-radius: 8px; background: #fff }
  dt { color: #6d6a73; font-size: 12px }
  dd { margin: 0 0 8px; white-space: pre-wrap; overflow-wrap: anywhere }
</style>
<h3>您好，请问有什么可以帮您？</h3>
<dl></dl>
<script>
  for (const [key, value] of new URLSearchParams(location.search)) {
    for (const [tag, text] of [['dt', key], ['dd', value]]) {
      document.querySelector('dl').append(Object.assign(document.createElement(tag), { textContent: text }))
    }
  }
</script>
</html>`

// Opened with `?uid=7`, it shows the term "uid" and below it "7". Values are set as `textContent`,
// so markup in them appears as plain characters.
site.get('/outside/service', (context) => context.html(PAGE))
