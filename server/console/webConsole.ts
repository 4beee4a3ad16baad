/*
 * Serves a single fixed page that works inside a frame and talks to the window around it by
 * `postMessage`. Its buttons send a one-item array with an action and its data; a scan comes back
 * as a message naming `scanCodeResult`, whose argument is JSON text with a `result` field.
 */
import { site } from '../core/site.ts'

/** Plays the merchants' web console, another site that the app shows in a frame: it shares, and it scans codes. */
const PAGE = `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>商家后台</title>
<style>
  body { margin: 0; padding: 16px; background: #f6f6f8; color: #1d1b20; font: 15px/1.6 sans-serif }
  section { margin-bottom: 12px; padding: 16px; border-radius: 8px; background: #fff }
  h1 { margin: 0 0 8px; font-size: 17px }
  button { width: 100%; min-height: 44px; margin-top: 12px; border: 0; border-radius: 22px; background: #17e1d1; font: inherit }
  output { display: block; margin-top: 12px; color: #6d6a73; overflow-wrap: anywhere }
</style>
<section><h1>商家后台</h1><div id="who"></div></section>
<section><h1>扫码核销</h1>扫描买家出示的取货码。<button id="scan">扫一扫</button><output id="code"></output></section>
<section><h1>分享店铺</h1>把店铺发给微信好友。<button id="share">分享</button></section>
<script>
  const query = new URLSearchParams(location.href.split('?')[1]) // the app adds it behind a "#recommend" too
  who.textContent = (query.get('token') ? '已登录' : '未登录') + ' · ' + query.get('from') + ' · ' + query.get('manage_h5_version')
  const tell = (action, data) => parent.postMessage([{ action, data }], '*')
  scan.onclick = () => tell('nativeScan')
  share.onclick = () => tell('share', { url: 'pages/store/detail/index?id=101', title: '极昼卡社' })
  function scanCodeResult(text) { code.textContent = '已扫描：' + JSON.parse(text).result }
  addEventListener('message', ({ source, data }) => {
    if (source === parent && data.call === 'scanCodeResult') scanCodeResult(data.argument)
  })
</script>
</html>`

// The same text goes out for each request; the browser fills in what varies from the query string.
// The script reaches elements through their ids as globals, so renaming `who`, `scan`, `share` or
// `code` in the markup breaks it.
site.get('/outside/console', (context) => context.html(PAGE))
