import type { Schema } from "./migrations.ts"

/** What the shared mechanisms keep, beside the families' own tables. */
export const serviceSchema: Schema = {
  name: "service",
  schema: [
    `CREATE TABLE file_use (
       tenant TEXT NOT NULL,
       record_table TEXT NOT NULL,
       record TEXT NOT NULL,
       sha256 TEXT NOT NULL,
       PRIMARY KEY (tenant, record_table, record, sha256)
     ) STRICT, WITHOUT ROWID;
     CREATE INDEX file_use_by_file ON file_use (sha256);
     -- Files that lost a use: removed from the disk once nothing else names them.
     CREATE TABLE released_file (sha256 TEXT PRIMARY KEY) STRICT, WITHOUT ROWID;
     CREATE TRIGGER file_released AFTER DELETE ON file_use BEGIN
       INSERT OR IGNORE INTO released_file VALUES (old.sha256);
     END;`,
    `CREATE TABLE creation (
       tenant TEXT NOT NULL,
       user TEXT NOT NULL,
       address TEXT NOT NULL,
       client_key TEXT NOT NULL,
       project TEXT,
       created_at TEXT NOT NULL,
       answer TEXT NOT NULL,
       PRIMARY KEY (tenant, user, address, client_key)
     ) STRICT;`,
    `CREATE TABLE job (
       tenant TEXT NOT NULL,
       name TEXT NOT NULL,
       subject TEXT NOT NULL,
       project TEXT,
       state TEXT NOT NULL,
       started_at TEXT NOT NULL,
       ended_at TEXT,
       result TEXT,
       PRIMARY KEY (tenant, name, subject)
     ) STRICT, WITHOUT ROWID;`,
  ],
}
