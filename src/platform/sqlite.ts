export {
  deleteDatabaseAsync as deleteDatabase,
  openDatabaseAsync as openDatabase,
  type SQLiteDatabase as Database,
} from 'expo-sqlite';
