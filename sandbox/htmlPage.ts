/*
 * Builds a complete HTML document around a title, some CSS and ready content. The html template of
 * hono escapes plain strings, so the CSS goes through raw to keep its quotes intact and reaches
 * the page exactly as given.
 */
import { html, raw } from 'hono/html'

export type Html = ReturnType<typeof html>

const fonts = "system-ui, 'PingFang SC', 'Microsoft YaHei', sans-serif"

/** A page of the sandbox's own. */
export const htmlPage = (title: string, style: string, content: Html) =>
  html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="UTF-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <style>
          ${raw(`body { font-family: ${fonts}; color: #1f2733 }${style}`)}
        </style>
      </head>
      <body>
        ${content}
      </body>
    </html>`
