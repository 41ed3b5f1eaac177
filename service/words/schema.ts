/*
 * Creates the word index in the database and fills it with the live memos already stored. The fill
 * inserts into `memo_words`, so it can run only after the step that creates that table.
 */
import type { StoredMemo } from '../memos/memoStore'
import type { Database } from '../storage/database'
import type { SchemaSteps } from '../storage/upgrade'
import { indexMemo } from './wordIndex'

const MEMOS_AT_ONCE = 2000

function indexAllMemos(database: Database): void {
  for (let last = 0; ;) {
    const memos = database.all<Pick<StoredMemo, 'id' | 'account' | 'content'>>(
      'SELECT id, account, content FROM memos WHERE id > ? AND deleted_at = 0 ORDER BY id LIMIT ?',
      [last, MEMOS_AT_ONCE],
    )
    if (!memos.length) return
    for (const memo of memos) indexMemo(database, memo)
    // Going on from the last id lets each query begin where the one before ended. With 4,500 live
    // memos the batches hold 2,000, 2,000 and 500, and an empty fourth one ends the loop.
    last = memos.at(-1)!.id
  }
}

export const wordSchema: SchemaSteps = {
  'words/index': `
    -- A row has the id of its memo. It keeps neither the text nor where a word stands in it.
    CREATE VIRTUAL TABLE memo_words USING fts5 (
      terms, content = '', contentless_delete = 1, detail = none, tokenize = ascii
    );
    CREATE VIRTUAL TABLE memo_word_counts USING fts5vocab (memo_words, row);

    -- Memos go with their account, and their ids are given out again.
    CREATE TRIGGER memo_words_go_with_memo AFTER DELETE ON memos BEGIN
      DELETE FROM memo_words WHERE rowid = old.id;
    END;

    CREATE INDEX live_memos_by_creation ON memos (account, created_at) WHERE deleted_at = 0;
  `,
  'words/stored-memos': indexAllMemos,
}
